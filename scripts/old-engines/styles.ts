import type { ChildNode, Plugin, Rule } from 'postcss'

/** Chromium before 84 and Safari before 14.1: they know `gap` for grids alone, and no test asks for that. */
const withoutGap = '(not (all: revert)) or ((not (inset: 0)) and (font: -apple-system-body))'
const withoutMin = 'not (width: min(1px, 2px))'

/** Splits a value at a separator outside its brackets. */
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

/** All that the sheet says under the rule's own selectors, such as a "display" that boxes share. */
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

/** The distances that a flex box has to keep by margins of its children. */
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
    // Every child keeps the distance on two sides, and the box makes up for it at its own edges.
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
 * What stands in for functions: min() and max() by what they name first, so put the usual value there,
 * clamp() by its middle, env() by a phone without a notch.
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

/** What stands in for whole values. */
function otherWords(prop: string, value: string): Record<string, string> | undefined {
  const [x, y] = value.split(' ')
  if (prop === 'overflow' && x && y) return { 'overflow-x': x, 'overflow-y': y }
  if (prop === 'overflow' && value === 'clip') return { overflow: 'hidden' }
  if (prop === 'overflow-wrap' && value === 'anywhere') return { 'word-break': 'break-word' }
  return undefined
}

/** Whether old engines get a second form of it. */
export const hasSecondForm = (prop: string, word: string): boolean =>
  otherWords(prop, word) !== undefined || /^(min|max|clamp|env)$/.test(word)

/**
 * Gives what old engines ignore in style sheets, and the build's own targets leave as it is, a second form
 * that only they read. So components use `gap` and `min()` freely.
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

        // A type's own "auto" would lose against the margins below, which a class gives.
        const sides = own.filter(([prop, value]) => /^margin-/.test(prop) && value === 'auto')
        rule.after(second(withoutGap, rule.selector, Object.fromEntries(sides), true))

        if (!rule.some((node) => node.type === 'decl' && /^(row-|column-)?gap$/.test(node.prop))) continue
        const margins = gapAsMargins(rule)
        if (!margins) continue
        const below = (path: string) => rule.selectors.map((selector) => `${selector} ${path}`).join(', ')
        // First in the sheet: a margin that a child has of its own wins, "auto" above all.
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
