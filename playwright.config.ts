import { defineConfig, type Project } from '@playwright/test'
import { timeZone } from './practice-server/clock'

const { E2E_PORT: port = '4178', E2E_PROJECT: project = 'tests' } = process.env
/** A server that runs already, such as a development server, instead of the built pages. */
const running = process.env.E2E_BASE_URL
const baseURL = running ?? `http://localhost:${port}`

const projects: Project[] = [
  { name: 'tests', testMatch: '**/*.spec.ts' },
  {
    name: 'faults',
    testMatch: '**/faults/*.ts',
    // An action has up to twenty requests, each with a phone and a try of its own.
    timeout: 1_800_000,
    // Tall enough for all lines of a bill: what is far from the view isn't drawn.
    use: { viewport: { width: 375, height: 2000 }, actionTimeout: 20_000, screenshot: 'off' },
  },
  {
    name: 'bench',
    testMatch: '**/bench/*.ts',
    timeout: 300_000,
    // Animations cost what they cost.
    use: { contextOptions: {} },
    workers: 1,
  },
]

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  workers: '100%',
  forbidOnly: Boolean(process.env.CI),
  reporter: process.env.CI ? 'dot' : 'list',
  // Generous: the tests share the machine with one another.
  timeout: 60_000,
  expect: { timeout: 10_000 },
  use: {
    baseURL,
    viewport: { width: 375, height: 667 },
    hasTouch: true,
    // Nobody waits for animations here.
    contextOptions: { reducedMotion: 'reduce' },
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: timeZone,
    screenshot: 'only-on-failure',
    // Recording costs more than the tests themselves: only for looking into a failure.
    trace: process.env.E2E_TRACE ? 'on' : 'off',
    launchOptions: {
      executablePath: process.env.CHROMIUM_PATH ?? '/usr/bin/chromium-headless-shell',
      // Chromium refuses its sandbox to root, as which tests run in containers.
      args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
    },
  },
  // Fault runs take hours: they run only when they are asked for.
  projects: projects.filter(({ name }) => name === project),
  webServer: running
    ? undefined
    : {
        command: `npx vite preview --mode e2e --port ${port} --strictPort`,
        url: baseURL,
        // A back office's machine may stand anywhere.
        env: { TZ: 'America/New_York' },
      },
})
