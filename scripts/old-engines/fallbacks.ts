import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import compat from 'core-js-compat'
import { build, type Plugin, type Rolldown } from 'vite'
import { buildTarget, oldest } from './range.ts'

/**
 * Functions that the app uses and old engines lack or get wrong (`sort`). Pages load the fallbacks only if
 * "Array.prototype.with" is missing, so the list can't contain anything newer than that.
 */
const functions = [
  'es/array/at',
  'es/array/find-last',
  'es/array/find-last-index',
  'es/array/flat',
  'es/array/flat-map',
  'es/array/sort',
  'es/array/to-reversed',
  'es/array/to-sorted',
  'es/array/to-spliced',
  'es/array/with',
  'es/global-this',
  'es/object/from-entries',
  'es/object/has-own',
  'es/promise/all-settled',
  'es/string/at',
  'es/string/match-all',
  'es/string/replace-all',
  'web/queue-microtask',
]

const nameOf = (path: string) =>
  path.replace(/.*\//, '').replace(/-(.)/g, (_, letter: string) => letter.toUpperCase())

/** The names of all functions with a fallback, as scripts call them. */
export const namesWithFallback = new Set([...functions.map(nameOf), 'ResizeObserver'])

const { list: modules } = compat({
  targets: { chrome: oldest.chromium, ios: oldest.ios },
  modules: functions.map((path) => `core-js/${path}`),
  // This module would replace the whole "Promise" of Chromium 66 by one without "finally", for a fault that the app never
  // meets.
  exclude: [/^es\.promise$/],
})

const script = `
  ${modules.map((name) => `import 'core-js/modules/${name}'`).join('\n')}
  import { ResizeObserver } from '@juggle/resize-observer'
  if (!window.ResizeObserver) window.ResizeObserver = ResizeObserver

  // Without "inline", old engines scroll sideways to the element's middle, which moves swiped lines and tables.
  const { scrollIntoView } = Element.prototype
  Element.prototype.scrollIntoView = function (options) {
    scrollIntoView.call(this, typeof options === 'object' ? { inline: 'nearest', ...options } : options)
  }

  // Chromium 66 leaves out the last fields of a record that also has symbols.
  Object.values = (record) => Object.keys(record).map((name) => record[name])
  Object.entries = (record) => Object.keys(record).map((name) => [name, record[name]])`

async function readLicense(name: string): Promise<string> {
  const file = createRequire(import.meta.url).resolve(`${name}/LICENSE`)
  return `/*!\n${name}\n\n${(await readFile(file, 'utf8')).trim()}\n*/\n`
}

/** Builds the fallbacks as a single plain script. */
export async function buildFallbacks(): Promise<string> {
  const id = 'fallbacks'
  const built = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    plugins: [
      {
        name: 'fallbacks-script',
        resolveId: { filter: { id: /^fallbacks$/ }, handler: () => id },
        load: { filter: { id: /^fallbacks$/ }, handler: () => script },
      },
    ],
    build: {
      write: false,
      target: buildTarget,
      rolldownOptions: { input: id, output: { format: 'iife' } },
    },
  })
  const licenses = await Promise.all(['core-js', '@juggle/resize-observer'].map(readLicense))
  return licenses.join('') + (built as Rolldown.RolldownOutput).output[0].code
}

/** Adds the fallbacks to the built pages as "fallbacks.js". */
export function oldEngineFallbacks(): Plugin {
  return {
    name: 'old-engine-fallbacks',
    async generateBundle() {
      this.emitFile({ type: 'asset', fileName: 'fallbacks.js', source: await buildFallbacks() })
    },
    configureServer({ middlewares }) {
      middlewares.use('/fallbacks.js', (_request, response, next) => {
        response.setHeader('Content-Type', 'text/javascript')
        buildFallbacks().then((text) => response.end(text), next)
      })
    },
  }
}
