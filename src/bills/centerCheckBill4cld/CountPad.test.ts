import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { store } from '@/core/state/store'
import LoNumberKeyboard from '@/ui/kit/lo/LoNumberKeyboard.vue'
import CountPad from './CountPad.vue'
import { newCountPad } from './countPad'
import type { Line } from './family'

/** Opens the keypad for a line with the count 7. */
async function openPad() {
  store.SETSTATE({ sysPointSize: 2 })
  const line: Line = reactive({
    uuid: '1',
    id: 'saved',
    busFactAmount1: 7,
    busBillAmount1: 5,
    busDiffAmount: 2,
  })
  const pad = newCountPad()
  await pad.open(line)
  const drawn = mount(CountPad, {
    props: { pad, lines: [line] },
    global: { components: { 'lo-number-keyboard': LoNumberKeyboard } },
  })
  const press = async (key: string) => {
    for (const button of drawn.findAll('button')) {
      if ([button.text(), button.attributes('aria-label')].includes(key)) await button.trigger('click')
    }
  }
  return { line, press }
}

it('takes decimals after a count that is still the same number', async () => {
  const { line, press } = await openPad()
  for (const key of '.0') await press(key)
  expect(line).toMatchObject({ busFactAmount1: '7.0', busDiffAmount: 2 })
  expect(line.changeType).toBeUndefined()
  await press('5')
  expect(line).toMatchObject({ busFactAmount1: '7.05', busDiffAmount: 2.05, changeType: 'edit' })
})

it('keeps the mark of a line whose count is typed back: a save in the background may have stored the passing one', async () => {
  const { line, press } = await openPad()
  for (const key of ['5', '删除']) await press(key)
  expect(line).toMatchObject({ busFactAmount1: 7, busDiffAmount: 2, changeType: 'edit' })
})
