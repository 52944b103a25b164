import { spawn } from 'node:child_process'
import { createServer } from 'node:net'
import { delimiter } from 'node:path'
import { fileURLToPath } from 'node:url'

const root = fileURLToPath(new URL('..', import.meta.url))
const path = `${root}node_modules/.bin${delimiter}${process.env.PATH}`

/** Runs a program, one of the project's packages too, in the project's folder; settles with its exit code. */
export function run(program, args, env = {}) {
  return new Promise((resolve, reject) => {
    const options = {
      cwd: root,
      stdio: ['ignore', 'inherit', 'inherit'],
      env: { ...process.env, PATH: path, ...env },
    }
    spawn(program, args, options)
      .on('error', reject)
      .on('exit', (code) => resolve(code ?? 1))
  })
}

/** A port that no server uses at the moment. */
export function freePort() {
  return new Promise((resolve, reject) => {
    const server = createServer().on('error', reject)
    server.listen(0, () => {
      const { port } = server.address()
      server.close(() => resolve(port))
    })
  })
}
