import postcss from 'postcss'

/** @import { AST } from 'vue-eslint-parser' */

/**
 * Returns the last part of each selector that gives a flex box a gap, as ".name" or as a tag.
 *
 * @param {string} style
 */
function boxesWithGap(style) {
  /** @type {postcss.Rule[]} */
  const rules = []
  postcss.parse(style).walkRules((rule) => {
    const values = Object.fromEntries(
      rule.nodes.flatMap((node) => (node.type === 'decl' ? [[node.prop, node.value]] : [])),
    )
    const hasGap = 'gap' in values || 'column-gap' in values || 'row-gap' in values
    if (hasGap && values.display !== 'grid') rules.push(rule)
  })
  return new Set(rules.flatMap(({ selectors }) => selectors.map((one) => one.split(/[\s>+~]+/).pop())))
}

/** @param {AST.VElement['children'][number]} node */
const isText = (node) =>
  node.type === 'VExpressionContainer' || (node.type === 'VText' && node.value.trim() !== '')

/** @param {AST.VElement} element */
function namesOf({ rawName, startTag }) {
  const classes = startTag.attributes.flatMap((one) =>
    !one.directive && one.key.name === 'class' ? (one.value?.value.split(/\s+/) ?? []) : [],
  )
  return [rawName, ...classes.map((name) => `.${name}`)]
}

/**
 * Requires an element around text in a flex box with a gap: old engines get margins in place of the gap, and
 * plain text can't have a margin.
 *
 * @type {import('eslint').Rule.RuleModule}
 */
const textBesideElements = {
  meta: {
    type: 'problem',
    fixable: 'code',
    schema: [],
    messages: { wrap: 'Give this text an element of its own: old engines keep a gap between elements only.' },
  },
  create(context) {
    const { parserServices, text } = context.sourceCode
    const styles = [...text.matchAll(/<style[^>]*>([^]*?)<\/style>/g)].map(([, style]) => style)
    const boxes = boxesWithGap(styles.join('\n'))
    if (boxes.size === 0 || !parserServices.defineTemplateBodyVisitor) return {}
    return parserServices.defineTemplateBodyVisitor({
      /** @param {AST.VElement} node */
      VElement(node) {
        if (!namesOf(node).some((name) => boxes.has(name))) return
        if (!node.children.some(({ type }) => type === 'VElement')) return
        const first = node.children.find(isText)
        if (!first) return
        const [start] = first.range
        const next = node.children.find(({ type, range }) => type === 'VElement' && range[0] > start)
        const end = next ? next.range[0] : (node.children.at(-1) ?? first).range[1]
        const bare = text.slice(start, end)
        context.report({
          loc: first.loc,
          messageId: 'wrap',
          fix: (fixer) =>
            fixer.replaceTextRange(
              [start, end],
              bare.replace(bare.trim(), (own) => `<span>${own}</span>`),
            ),
        })
      },
    })
  },
}

export default { rules: { 'text-beside-elements': textBesideElements } }
