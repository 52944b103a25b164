import type { ChildNode, Plugin, Rule } from 'postcss'

/**
 * Matches Chromium before 84 and Safari before 14.1. These know `gap` for grids only, which `@supports` can't
 * test, so the condition tests other features of the same age.
 */
const withoutGap = '(not (all: revert)) or ((not (inset: 0)) and (font: -apple-system-body))'
const withoutMin = 'not (width: min(1px, 2px))'

/** Splits a value at separators outside brackets. */
function split(value: string, separator: ' ' | ','): string[] {
  const parts = ['']
  let depth = 0
  for (const sign of value) {
    depth += Number(sign === '(') - Number(sign === ')')
    if (sign === separator && depth === 0) parts.push('')
    else parts[parts.length - 1] += sign
  }
  return parts.map((part) => part.trim()).filter(Boolean)
}

const valuesIn = (rule: Rule): Record<string, string> =>
  Object.fromEntries(rule.nodes.flatMap((node) => (node.type === 'decl' ? [[node.prop, node.value]] : [])))

/** Returns all styles for the rule's selectors in the whole sheet, such as a shared "display". */
function valuesFor(rule: Rule): Record<string, string> {
  const values: Record<string, string> = {}
  rule.root().walkRules((other) => {
    if (other.selectors.some((selector) => rule.selectors.includes(selector))) {
      Object.assign(values, valuesIn(other))
    }
  })
  return Object.assign(values, valuesIn(rule))
}

interface Margins {
  box: Record<string, string>
  children: Record<string, string>
  followers: Record<string, string>
}

/** Converts the gap of a flex box into margins of its children. */
function gapAsMargins(rule: Rule): Margins | undefined {
  const values = valuesFor(rule)
  if (!values.display) {
    throw rule.error(
      'Old engines need to know what the gap stands in: say "display" under the same selector.',
    )
  }
  if (!values.display.endsWith('flex')) return undefined

  const [row = '0px', column = row] = split(values.gap ?? '', ' ').map((gap) => (gap === '0' ? '0px' : gap))
  const gaps = { row: values['row-gap'] ?? row, column: values['column-gap'] ?? column }
  if (values['flex-wrap'] === 'wrap') {
    // In a box with line breaks, each child gets a margin on two sides, and negative margins of the box
    // compensate for it at the edges.
    const own = split(values.margin ?? '0px', ' ')
    const right = values['margin-right'] ?? own[1] ?? own[0]
    const bottom = values['margin-bottom'] ?? own[2] ?? own[0]
    return {
      box: {
        'margin-right': `calc(${right === '0' ? '0px' : right} - ${gaps.column})`,
        'margin-bottom': `calc(${bottom === '0' ? '0px' : bottom} - ${gaps.row})`,
      },
      children: { 'margin-right': gaps.column, 'margin-bottom': gaps.row },
      followers: {},
    }
  }
  const isColumn = values['flex-direction']?.startsWith('column')
  const isReverse = values['flex-direction']?.endsWith('reverse')
  const side = isColumn ? (isReverse ? 'bottom' : 'top') : isReverse ? 'right' : 'left'
  return { box: {}, children: {}, followers: { [`margin-${side}`]: isColumn ? gaps.row : gaps.column } }
}

/**
 * Replaces functions that old engines lack: min() and max() by their first value, so write the usual one
 * first; clamp() by its middle value; env() by the value for a phone without a notch.
 */
function plain(value: string): string {
  const parts = split(value, ' ')
  if (parts.length > 1) return parts.map(plain).join(' ')
  const [, name = '', inside = ''] = /^([-a-z]*)\((.*)\)$/.exec(value) ?? []
  const values = split(inside, ',')
  if (name === 'env') return plain(values[1] ?? '0px')
  if (name === 'min' || name === 'max') return `calc(${plain(values[0] ?? '')})`
  if (name === 'clamp') return `calc(${plain(values[1] ?? '')})`
  return inside ? `${name}(${values.map(plain).join(', ')})` : value
}

/** Returns a replacement for values that old engines lack. */
function otherWords(prop: string, value: string): Record<string, string> | undefined {
  const [x, y] = value.split(' ')
  if (prop === 'overflow' && x && y) return { 'overflow-x': x, 'overflow-y': y }
  if (prop === 'overflow' && value === 'clip') return { overflow: 'hidden' }
  if (prop === 'overflow-wrap' && value === 'anywhere') return { 'word-break': 'break-word' }
  return undefined
}

/** Whether old engines get a replacement for this value. */
export const hasSecondForm = (prop: string, word: string): boolean =>
  otherWords(prop, word) !== undefined || /^(min|max|clamp|env)$/.test(word)

/**
 * Adds replacements for styles that old engines ignore and the build doesn't convert, in `@supports` rules
 * that only those engines apply. Components can therefore use `gap` and `min()` freely.
 */
export function oldEngineStyles(): Plugin {
  return {
    postcssPlugin: 'old-engine-styles',
    Once(root, { AtRule, Declaration, Rule }) {
      const second = (
        params: string,
        selector: string,
        values: Record<string, string>,
        important = false,
      ) => {
        const { source } = root
        const nodes = Object.entries(values).map(
          ([prop, value]) => new Declaration({ prop, value, important, source }),
        )
        const rule = new Rule({ selector, source, nodes })
        return nodes.length > 0 ? [new AtRule({ name: 'supports', params, source, nodes: [rule] })] : []
      }
      const rules: Rule[] = []
      root.walkRules((rule) => void rules.push(rule))
      for (const rule of rules) {
        const own = Object.entries(valuesIn(rule))
        const called = own.filter(([, value]) => /(?<![-\w])(min|max|clamp|env)\(/.test(value))
        const simple = called.map(([prop, value]) => [prop, plain(value)])
        rule.after(second(withoutMin, rule.selector, Object.fromEntries(simple)))
        for (const [prop, value] of own) {
          const other = otherWords(prop, value)
          if (other) rule.after(second(`not (${prop}: ${value})`, rule.selector, other))
        }

        // `!important`, because the margins below have selectors with a higher priority than a plain tag.
        const sides = own.filter(([prop, value]) => /^margin-/.test(prop) && value === 'auto')
        rule.after(second(withoutGap, rule.selector, Object.fromEntries(sides), true))

        if (!rule.some((node) => node.type === 'decl' && /^(row-|column-)?gap$/.test(node.prop))) continue
        const margins = gapAsMargins(rule)
        if (!margins) continue
        const below = (path: string) => rule.selectors.map((selector) => `${selector} ${path}`).join(', ')
        // At the start of the sheet, so that a child's own margin wins, above all "auto".
        const first = rule.parent?.first as ChildNode
        rule.after(second(withoutGap, rule.selector, margins.box))
        first.before([
          ...second(withoutGap, below('> *'), margins.children),
          ...second(withoutGap, below('> * + *'), margins.followers),
        ])
      }
    },
  }
}
