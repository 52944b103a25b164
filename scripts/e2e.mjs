/**
 * Runs the browser tests against pages built for them; arguments go to Playwright:
 *
 *   npm run test:e2e -- signIn
 *   E2E_BASE_URL=http://localhost:5173 npm run test:e2e -- signIn    (against a running server)
 */
import { findChromium } from './chromium.mjs'
import { freePort, run } from './run.mjs'

async function main() {
  const env = { CHROMIUM_PATH: findChromium() }
  if (!process.env.E2E_BASE_URL) {
    const code = await run('vite', ['build', '--mode', 'e2e', '--logLevel', 'warn'])
    if (code !== 0) return code
    env.E2E_PORT = process.env.E2E_PORT ?? String(await freePort())
  }
  return run('playwright', ['test', ...process.argv.slice(2)], env)
}

process.exitCode = await main().catch((error) => {
  console.error(error.message)
  return 1
})
