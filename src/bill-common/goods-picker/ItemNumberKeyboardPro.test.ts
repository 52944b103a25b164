import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { reactive } from 'vue'
import { store } from '@/core/state/store'
import LoNumberKeyboard from '@/ui/kit/lo/LoNumberKeyboard.vue'
import ItemNumberKeyboardPro from './ItemNumberKeyboardPro.vue'

test('types into the amount that was tapped, and into the first one of another row', async () => {
  store.SETSTATE({ systemParams: { sysOpenAssistUnitAmount: true } })
  const goodsDTO = { name: '三黄鸡', hasAssistUnit: true, assistUnit: '只' }
  const newRow = () => reactive({ goodsDTO, foodAmount: '5', assistUnitAmount: '2' })
  const [row, next] = [newRow(), newRow()]
  const keypad = mount(ItemNumberKeyboardPro, {
    props: { row, amountName: 'foodAmount' },
    global: { components: { 'lo-number-keyboard': LoNumberKeyboard } },
  })
  const press = (key: string) =>
    keypad
      .findAll('button')
      .find((button) => button.text() === key)
      ?.trigger('click')

  await press('1')
  await keypad.findAll('.keypad-line')[1]?.get('strong').trigger('click')
  await press('4')
  await keypad.setProps({ row: next })
  await press('3')
  expect([row, next]).toMatchObject([
    { foodAmount: '51', assistUnitAmount: '24' },
    { foodAmount: '53', assistUnitAmount: '2' },
  ])
  expect(keypad.emitted()).toMatchObject({ 'amount-change': [[], []], 'assist-change': [[]] })
})

test('keeps a corrected second amount when the same amount is typed again', async () => {
  store.SETSTATE({ systemParams: { sysOpenAssistUnitAmount: true } })
  const row = reactive({ goodsDTO: { hasAssistUnit: true }, foodAmount: 10, assistUnitAmount: 7 })
  const keypad = mount(ItemNumberKeyboardPro, {
    props: { row, amountName: 'foodAmount', onAmountChange: () => (row.assistUnitAmount = 8) },
    global: { components: { 'lo-number-keyboard': LoNumberKeyboard } },
  })
  await keypad.get('[aria-label=删除]').trigger('click')
  expect(row).toMatchObject({ foodAmount: '1', assistUnitAmount: 8 })
  for (const button of keypad.findAll('button')) if (button.text() === '0') await button.trigger('click')
  expect(row).toMatchObject({ foodAmount: 10, assistUnitAmount: 7 })
})
