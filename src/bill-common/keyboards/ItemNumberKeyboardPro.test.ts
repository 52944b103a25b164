import { mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import { store } from '@/core/state/store'
import LoNumberKeyboard from '@/ui/kit/lo/LoNumberKeyboard.vue'
import ItemNumberKeyboardPro from './ItemNumberKeyboardPro.vue'

function setUp(props: object = {}) {
  const keypad = mount(ItemNumberKeyboardPro, {
    props,
    global: { components: { 'lo-number-keyboard': LoNumberKeyboard } },
  })
  const open = async (...opened: Parameters<typeof keypad.vm.open>) => {
    keypad.vm.open(...opened)
    await nextTick()
  }
  const press = (key: string) =>
    keypad
      .findAll('button')
      .find((button) => button.text() === key)
      ?.trigger('click')
  return { keypad, open, press }
}

test('types into the row it was opened for, and marks saved rows only', async () => {
  const { open, press } = setUp({ amountName: 'foodAmount' })
  const saved = reactive({ id: 'a', foodAmount: 1 })
  const fresh = reactive({ foodAmount: '0', changeType: 'add' })
  await open(saved, 0)
  await press('2')
  await open(fresh, 1)
  await press('3')
  expect([saved, fresh]).toEqual([
    { id: 'a', foodAmount: '12', changeType: 'edit' },
    { foodAmount: '3', changeType: 'add' },
  ])
})

test('leaves what follows an amount to the page that takes it over', async () => {
  const amountChangeMethods = vi.fn()
  const { open, press } = setUp({ amountChangeMethods })
  const row = reactive({ id: 'a', busUnitAmount: '' })
  await open(row, 0)
  await press('7')
  expect(amountChangeMethods).toHaveBeenCalledExactlyOnceWith('7', row)
  expect(row).toEqual({ id: 'a', busUnitAmount: '7' })
})

test('types into the second amount of goods that have one', async () => {
  store.SETSTATE({ systemParams: { sysOpenAssistUnitAmount: true } })
  const { keypad, open, press } = setUp()
  const goods = { name: '三黄鸡', hasAssistUnit: true, assistUnit: '只' }
  const row = reactive({ goods, unit: { name: '千克' }, busUnitAmount: '5', assistUnitAmount: '2' })
  await open(row, 0)
  await keypad.findAll('.keypad-line')[1]?.get('strong').trigger('click')
  await press('4')
  expect([row.busUnitAmount, row.assistUnitAmount]).toEqual(['5', '24'])

  await open(reactive({ ...row, assistUnitAmount: null }), 1)
  expect(keypad.findAll('.keypad-line')).toHaveLength(1)
})
