import { createRequire } from 'node:module'
import type { CompatData, CompatStatement, Identifier } from '@mdn/browser-compat-data/types'
import postcss, { type AtRule } from 'postcss'
import { parseAst, type Plugin } from 'vite'
import { namesWithFallback } from './fallbacks.ts'
import { oldest } from './range.ts'
import { hasSecondForm } from './styles.ts'

interface Node {
  type: string
  [key: string]: unknown
}

/** Newer functions that the app only calls if they exist, or whose absence users hardly notice. */
const sparedFunctions = [
  'captureStackTrace',
  'startViewTransition',
  // Before iOS 13, the columns of a report can't be widened.
  'setPointerCapture',
]
/** Newer styles without which screens look nearly the same. */
const sparedStyles = /^(cursor|overscroll-behavior|scrollbar-width|scroll-margin.*|text-wrap|line-break)$/

/**
 * The classes whose methods are checked. Methods of other classes share too many names with the app's own.
 */
const owners =
  /^(Array|Object|String|Promise|Number|Math|Map|Set|RegExp|Date|Element|HTMLElement|HTMLInputElement|HTMLFormElement|Node|Document|DocumentFragment|Window|EventTarget|Blob|URL|URLSearchParams|Response|Crypto|AbortSignal)$/

/**
 * Returns the first version of an engine with the feature, ignoring prefixed and experimental support;
 * Infinity if there is none.
 */
function since(compat: CompatStatement, engine: 'chrome_android' | 'safari_ios'): number {
  const versions = [compat.support[engine] ?? []]
    .flat()
    .filter(({ prefix, alternative_name, flags }) => !prefix && !alternative_name && !flags)
    .map(({ version_added }) => Number.parseFloat(String(version_added).replace('≤', '')))
  return Math.min(...versions.map((version) => (Number.isNaN(version) ? Infinity : version)), Infinity)
}

const isNew = (compat: CompatStatement) =>
  since(compat, 'chrome_android') > oldest.chromium || since(compat, 'safari_ios') > oldest.ios

/** Only checks Chromium, because the build adds the prefixes for iOS. */
const isNewStyle = (compat: CompatStatement | undefined) =>
  compat !== undefined && since(compat, 'chrome_android') > oldest.chromium

/** Returns the names of functions that the oldest engines may lack: global ones and methods. */
function newFunctions({ api, javascript }: CompatData) {
  const all = Object.entries<Identifier>({ ...api, ...javascript.builtins })
  const globals = all.filter(([, { __compat }]) => __compat && isNew(__compat)).map(([name]) => name)
  const members = all.flatMap(([owner, entries]) =>
    Object.entries<Identifier>(entries).flatMap(([name, { __compat }]) =>
      __compat ? [{ owner, name: name.replace(/_static$/, ''), isNew: isNew(__compat) }] : [],
    ),
  )
  const known = new Set(members.filter((member) => !member.isNew).map(({ name }) => name))
  const methods = members.filter(({ owner, name }) => owners.test(owner) && !known.has(name))
  return { globals: new Set(globals), methods: new Set(methods.map(({ name }) => name)) }
}

function walk(node: unknown, visit: (node: Node) => void): void {
  if (Array.isArray(node)) node.forEach((one) => walk(one, visit))
  else if (node && typeof node === 'object') {
    if ('type' in node) visit(node as Node)
    Object.values(node).forEach((one) => walk(one, visit))
  }
}

/**
 * Returns the functions and patterns in a script that are too new. Minified scripts keep the names of
 * built-in methods, so these can be recognised.
 */
function newInScript(code: string, { globals, methods }: ReturnType<typeof newFunctions>): string[] {
  const found: string[] = []
  walk(parseAst(code), (node) => {
    if (node.type === 'CallExpression' || node.type === 'NewExpression') {
      const { type, name, property } = node.callee as Node & { name?: string; property?: { name?: string } }
      if (type === 'Identifier' && name && globals.has(name)) found.push(name)
      if (type === 'MemberExpression' && property?.name && methods.has(property.name))
        found.push(property.name)
    }
    const { pattern } = (node.regex ?? {}) as { pattern?: string }
    if (pattern && /\(\?<[=!]/.test(pattern)) found.push(`/${pattern}/`)
  })
  return found
}

function newInStyles(code: string, { properties = {}, selectors = {}, types = {} }: Identifier): string[] {
  const found: string[] = []
  const root = postcss.parse(code)
  root.walkDecls(({ prop, value, parent }) => {
    // Styles inside `@supports` do no harm.
    const isAsked = parent?.parent?.type === 'atrule' && (parent.parent as AtRule).name === 'supports'
    if (isAsked || sparedStyles.test(prop)) return
    if (isNewStyle(properties[prop]?.__compat)) found.push(prop)
    for (const [, word = ''] of value.matchAll(/(?<![-\w])([a-z][-a-z]+)(?![-\w])/g)) {
      const { __compat } = properties[prop]?.[word] ?? types[word] ?? {}
      if (isNewStyle(__compat) && !hasSecondForm(prop, word)) found.push(`${prop}: ${word}`)
    }
    if (/\d[sld]v[hwib]/.test(value)) found.push(`${prop}: ${value}`)
  })
  root.walkRules(({ selector }) => {
    for (const [, name = ''] of selector.matchAll(/::?([a-z][-a-z]+)/g)) {
      // The build adds an older form of ":is".
      if (name !== 'is' && isNewStyle(selectors[name]?.__compat)) found.push(`:${name}`)
    }
  })
  return found
}

/** Fails the build if its files use something that the oldest engines lack. */
export function checkOldEngines(): Plugin {
  return {
    name: 'check-old-engines',
    apply: 'build',
    generateBundle(_, bundle) {
      const compat = createRequire(import.meta.url)('@mdn/browser-compat-data') as CompatData
      const functions = newFunctions(compat)
      const isFine = (name: string) => sparedFunctions.includes(name) || namesWithFallback.has(name)

      const found = Object.values(bundle).flatMap((file) => {
        const names =
          file.type === 'chunk'
            ? newInScript(file.code, functions).filter((name) => !isFine(name))
            : file.fileName.endsWith('.css')
              ? newInStyles(String(file.source), compat.css)
              : []
        return [...new Set(names)].map((name) => `  ${name}  in ${file.fileName}`)
      })
      if (found.length === 0) return
      this.error(
        [
          `Chromium ${oldest.chromium} or iOS ${oldest.ios} lacks what these files use:`,
          ...found,
          'Do without, or give it a fallback: functions in scripts/old-engines/fallbacks.ts, styles in scripts/old-engines/styles.ts.',
        ].join('\n'),
      )
    },
  }
}
