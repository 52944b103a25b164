import postcss from 'postcss'
import { expect, it } from 'vitest'
import { oldEngineStyles } from './styles'

/** Returns the styles that only old engines apply, without their `@supports` conditions. */
async function secondForms(css: string): Promise<string[]> {
  const { root } = await postcss([oldEngineStyles()]).process(css, { from: undefined })
  const found: string[] = []
  root.walkAtRules('supports', ({ nodes = [] }) => void found.push(nodes.join('').replace(/\s+/g, ' ')))
  return found
}

it.each([
  ['.a { display: flex; gap: 4px }', ['.a > * + * { margin-left: 4px }']],
  ['.a { display: flex; flex-direction: column; gap: 4px 8px }', ['.a > * + * { margin-top: 4px }']],
  ['.a, .b { display: flex } .b { column-gap: var(--x) }', ['.b > * + * { margin-left: var(--x) }']],
  ['@media print { .a { display: flex; gap: 1px } }', ['.a > * + * { margin-left: 1px }']],
  ['.a { display: grid; gap: 4px }', []],
  ['.a { margin-left: auto }', ['.a { margin-left: auto !important }']],
  [
    '.a { display: flex; flex-wrap: wrap; gap: 0 4px; margin: 2px }',
    [
      '.a > * { margin-right: 4px; margin-bottom: 0px }',
      '.a { margin-right: calc(2px - 4px); margin-bottom: calc(2px - 0px) }',
    ],
  ],
  ['.a { width: min(88%, calc(1px * max(2, 3))) }', ['.a { width: calc(88%) }']],
  ['.a { padding: env(safe-area-inset-top) max(1px, 2px) }', ['.a { padding: 0px calc(1px) }']],
  ['.a { overflow: hidden auto }', ['.a { overflow-x: hidden; overflow-y: auto }']],
  ['.a { width: clamp(1px, 50% - 2px, 9px) }', ['.a { width: calc(50% - 2px) }']],
])('gives old engines a second form of %s', async (css, forms) => {
  expect(await secondForms(css)).toEqual(forms)
})

it('refuses a gap without a "display" under the same selector', async () => {
  await expect(secondForms('.a { gap: 4px }')).rejects.toThrow('say "display"')
})
