import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { screenTags } from '@/ui/kit/screenTags'
import { startTags } from '@/ui/kit/startTags'
import type { Row } from '@/ui/rows/rows'
import { WrongAmount } from '@/ui/rows/wrongAmount'
import LineEditor from './LineEditor.vue'

interface Line {
  amount: number
}

const amountRow: Row<Line> = {
  kind: 'number',
  label: '数量',
  field: 'amount',
  leave({ amount }) {
    if (amount > 10) throw new WrongAmount('amount')
  },
}

it.each([
  ['保存', { inPlace: false }],
  ['返回', { inPlace: true }],
])('hands no line over by %s while its number is refused', async (button, options) => {
  const editor = mount(LineEditor, {
    props: { line: { amount: 1 }, rows: [amountRow] as Row<object>[], ...options },
    global: { components: { ...startTags, ...screenTags } },
    attachTo: document.body,
  })
  const input = editor.get('input')
  const handedOver: number[] = []
  for (const typed of ['15', '7']) {
    input.element.focus()
    await input.setValue(typed)
    input.element.blur()
    const tapped = button === '保存' ? editor.get('button.lo-button') : editor.get('[aria-label=返回]')
    await tapped.trigger('click')
    await flushPromises()
    handedOver.push(editor.emitted('answer')?.length ?? 0)
    if (typed === '15') expect(document.activeElement).toBe(input.element)
  }
  expect(handedOver).toEqual([0, 1])
})
