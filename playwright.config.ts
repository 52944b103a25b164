import { defineConfig } from '@playwright/test'
import { timeZone } from './practice-server/clock'

const port = Number(process.env.E2E_PORT ?? 4178)
/** A server that runs already, such as a development server, instead of the built pages. */
const running = process.env.E2E_BASE_URL
const baseURL = running ?? `http://localhost:${port}`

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
  webServer: running
    ? undefined
    : {
        command: `npx vite preview --mode e2e --port ${port} --strictPort`,
        url: baseURL,
        // A back office's machine may stand anywhere.
        env: { TZ: 'America/New_York' },
      },
})
