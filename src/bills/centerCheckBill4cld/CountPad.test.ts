import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { store } from '@/core/state/store'
import LoNumberKeyboard from '@/ui/kit/lo/LoNumberKeyboard.vue'
import CountPad from './CountPad.vue'
import { newCountPad } from './countPad'
import type { Line } from './family'

it('takes decimals after a count that is still the same number', async () => {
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
    for (const button of drawn.findAll('button')) if (button.text() === key) await button.trigger('click')
  }
  for (const key of '.0') await press(key)
  expect(line).toMatchObject({ busFactAmount1: '7.0', busDiffAmount: 2 })
  expect(line.changeType).toBeUndefined()
  await press('5')
  expect(line).toMatchObject({ busFactAmount1: '7.05', busDiffAmount: 2.05, changeType: 'edit' })
})
