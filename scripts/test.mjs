/**
 * `npm test`: runs all checks, and stops at the first that fails. Finally lists the browser tests that needed
 * a second try, and counts all tests.
 */
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { run } from './run.mjs'

const reports = mkdtempSync(join(tmpdir(), 'tests-'))
const unitReport = join(reports, 'unit.json')
const browserReport = join(reports, 'browser.json')

const steps = {
  'Type check': () => run('npm', ['run', '--silent', 'typecheck']),
  Lint: () => run('npm', ['run', '--silent', 'lint']),
  'Unit tests': () =>
    run('vitest', ['run', '--reporter=dot', '--reporter=json', `--outputFile.json=${unitReport}`]),
  Build: () => run('vite', ['build', '--logLevel', 'warn']),
  // A failed browser test gets a second try, so that a rare failure doesn't block everybody. It still points
  // to a race, usually in the app rather than in the test.
  'Browser tests': () =>
    run(process.execPath, ['scripts/e2e.mjs', 'tests', '--reporter=dot,json', '--retries=1'], {
      PLAYWRIGHT_JSON_OUTPUT_FILE: browserReport,
    }),
}

/**
 * Reads a report; returns an empty record if its tests never ran.
 *
 * @param {string} report
 */
function read(report) {
  try {
    return JSON.parse(readFileSync(report, 'utf8'))
  } catch {
    return {}
  }
}

function countTests() {
  const { numPassedTests = 0, numFailedTests = 0 } = read(unitReport)
  const { expected = 0, flaky = 0, unexpected = 0 } = read(browserReport).stats ?? {}
  return { passed: numPassedTests + expected + flaky, failed: numFailedTests + unexpected }
}

/**
 * Returns the browser tests that only passed with their second try, including those in nested suites.
 *
 * @param {Partial<import('@playwright/test/reporter').JSONReportSuite>} suite
 * @returns {string[]}
 */
const secondTries = ({ suites = [], specs = [] }) => [
  ...specs
    .filter(({ tests }) => tests.some(({ status }) => status === 'flaky'))
    .map(({ file, line, title }) => `${file}:${line} ${title}`),
  ...suites.flatMap(secondTries),
]

for (const [name, check] of Object.entries(steps)) {
  const start = Date.now()
  console.log(`\n▶ ${name}`)
  process.exitCode = await check()
  if (process.exitCode !== 0) {
    console.log(`\n✗ ${name} failed; nothing after it was run.`)
    break
  }
  console.log(`✓ ${name} (${Math.round((Date.now() - start) / 1000)} s)`)
}

const { passed, failed } = countTests()
const unsteady = secondTries(read(browserReport))
rmSync(reports, { recursive: true, force: true })
if (unsteady.length) console.log(`\nNeeded a second try:\n  ${unsteady.join('\n  ')}`)
console.log(`\n${passed} passed, ${failed} failed`)
