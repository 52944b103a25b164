import { execFileSync } from 'node:child_process'
import { accessSync, constants, existsSync } from 'node:fs'
import { delimiter, join } from 'node:path'

/** Programs to look for, best first: the headless shell draws no window and is four times as fast. */
const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
]

/** @param {string} path */
function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK)
    return true
  } catch {
    return false
  }
}

const onPath = () =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => names.map((name) => join(folder, name)))
    .find(isExecutable)

function installOnDebian() {
  /** @param {string[]} args */
  const install = (...args) =>
    execFileSync('apt-get', args, {
      stdio: ['ignore', 'ignore', 'inherit'],
      env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' },
    })
  console.log('Installing the package chromium-headless-shell …')
  install('update', '-q')
  install('install', '-qy', '--no-install-recommends', 'chromium-headless-shell')
}

/** Returns the browser for the tests: from `CHROMIUM_PATH`, from `PATH`, or newly installed on Debian. */
export function findChromium() {
  const set = process.env.CHROMIUM_PATH
  if (set) {
    if (isExecutable(set)) return set
    throw new Error(`CHROMIUM_PATH names no program: ${set}`)
  }
  const found = onPath()
  if (found) return found
  if (process.getuid?.() === 0 && existsSync('/etc/debian_version')) installOnDebian()
  const installed = onPath()
  if (installed) return installed
  throw new Error('No Chromium found: install Chromium or Chrome, or set CHROMIUM_PATH to its program.')
}
