import postcss from 'postcss'

/** The last part of each selector that gives a flex box a gap: the box itself, as ".name" or as a tag. */
function boxesWithGap(style) {
  const rules = []
  postcss.parse(style).walkRules((rule) => {
    const values = Object.fromEntries(rule.nodes.map(({ prop, value }) => [prop, value]))
    const hasGap = 'gap' in values || 'column-gap' in values || 'row-gap' in values
    if (hasGap && values.display !== 'grid') rules.push(rule)
  })
  return new Set(rules.flatMap(({ selectors }) => selectors.map((one) => one.split(/[\s>+~]+/).pop())))
}

const isText = (node) =>
  node.type === 'VExpressionContainer' || (node.type === 'VText' && node.value.trim() !== '')

const namesOf = ({ rawName, startTag }) => {
  const attribute = startTag.attributes.find(({ directive, key }) => !directive && key.name === 'class')
  return [rawName, ...(attribute?.value?.value.split(/\s+/) ?? []).map((name) => `.${name}`)]
}

/** Old engines keep the distances of a flex box by margins, which a bare text can't have. */
export const textBesideElements = {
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
      VElement(node) {
        if (!namesOf(node).some((name) => boxes.has(name))) return
        if (!node.children.some(({ type }) => type === 'VElement')) return
        const from = node.children.findIndex(isText)
        if (from < 0) return
        const to = node.children.findIndex(({ type }, place) => place > from && type === 'VElement')
        const run = node.children.slice(from, to < 0 ? undefined : to)
        const [start, end] = [run[0].range[0], run.at(-1).range[1]]
        const bare = text.slice(start, end)
        context.report({
          node: run[0],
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
