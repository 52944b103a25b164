import { defineConfig, type Project } from '@playwright/test'
import { timeZone } from './practice-server/clock'

const { E2E_PORT: port = '4178', E2E_PROJECT: project = 'tests' } = process.env
/** The address of a running server, such as a development server, to test in place of the built pages. */
const running = process.env.E2E_BASE_URL
const baseURL = running ?? `http://localhost:${port}`

const projects: Project[] = [
  { name: 'tests', testMatch: '**/*.spec.ts' },
  {
    name: 'faults',
    testMatch: '**/faults/*.ts',
    // An action can send twenty requests, and each gets its own run.
    timeout: 1_800_000,
    // Tall enough for all lines of a bill, since lines outside of the view aren't drawn.
    use: { viewport: { width: 375, height: 2000 }, actionTimeout: 20_000, screenshot: 'off' },
  },
  {
    name: 'bench',
    testMatch: '**/bench/*.ts',
    timeout: 300_000,
    // Benchmarks include the cost of animations.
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
  // Long, because parallel tests slow each other down.
  timeout: 60_000,
  expect: { timeout: 10_000 },
  use: {
    baseURL,
    viewport: { width: 375, height: 667 },
    hasTouch: true,
    // Skips animations, to save time.
    contextOptions: { reducedMotion: 'reduce' },
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: timeZone,
    screenshot: 'only-on-failure',
    // Recording takes longer than the tests, so switch it on only to investigate a failure.
    trace: process.env.E2E_TRACE ? 'on' : 'off',
    launchOptions: {
      executablePath: process.env.CHROMIUM_PATH ?? '/usr/bin/chromium-headless-shell',
      // Tests in containers run as root, for whom Chromium's sandbox doesn't work.
      args: process.getuid?.() === 0 ? ['--no-sandbox'] : [],
    },
  },
  // Only one project runs at a time: without this, each run would include the fault runs, which take hours.
  projects: projects.filter(({ name }) => name === project),
  webServer: running
    ? undefined
    : {
        command: `npx vite preview --mode e2e --port ${port} --strictPort`,
        url: baseURL,
        // Differs from the users' time zone on purpose: the practice server must not depend on the machine's.
        env: { TZ: 'America/New_York' },
      },
})
