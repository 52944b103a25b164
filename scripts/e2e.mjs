/**
 * Builds the pages and runs a project of the Playwright configuration. Further arguments go to Playwright.
 *
 *   npm run test:e2e -- signIn
 *   E2E_BASE_URL=http://localhost:5173 npm run test:e2e -- signIn    (against a running server)
 *   npm run faults                       all families
 *   npm run faults stockInBill 审核      one family, only actions with this text in their name
 *   npm run faults "" "" unanswered      one kind of fault: refused, expired, unsent, unanswered or left
 */
import { findChromium } from './chromium.mjs'
import { freePort, run } from './run.mjs'

const [project = 'tests', ...given] = process.argv.slice(2)

/** @param {string[]} words */
function faultsNamed([family, action = '', mode, ...others]) {
  const { PHONES = '100%' } = process.env
  const name = ` ${family || '\\w+'} \\S*${action}\\S* ${mode || '\\w+'}$`
  return ['--grep', name, `--workers=${PHONES}`, ...others]
}

async function main() {
  /** @type {NodeJS.ProcessEnv} */
  const env = { CHROMIUM_PATH: findChromium(), E2E_PROJECT: project }
  if (!process.env.E2E_BASE_URL) {
    // The mode "bench" leaves out the simulated devices, which would distort the measurements.
    const mode = project === 'bench' ? 'bench' : 'e2e'
    const code = await run('vite', ['build', '--mode', mode, '--logLevel', 'warn'])
    if (code !== 0) return code
    env.E2E_PORT = process.env.E2E_PORT ?? String(await freePort())
  }
  const words = project === 'faults' ? faultsNamed(given) : given
  return run('playwright', ['test', ...words], env)
}

process.exitCode = await main().catch((error) => {
  console.error(error.message)
  return 1
})
