import { flushPromises, mount } from '@vue/test-utils'
import { ActionSheet } from 'vant'
import { expect, test, vi } from 'vitest'
import QyBillBtn, { type BillButton } from './QyBillBtn.vue'
import QyFilterTab from './QyFilterTab.vue'
import QyItemNumberKeyboard from './QyItemNumberKeyboard.vue'
import QyStateTag from './QyStateTag.vue'

test.each([
  [{ type: 'stateCld', billState: 3, reCheckState: 1 }, '已复审'],
  [{ type: 'stateCld', billState: 3, reCheckState: 0 }, '已审核'],
  [{ type: 'checkAndRecheckStateSingleCld', billState: '5', reCheckState: 0 }, '已复审'],
  [{ type: 'ediSendStateCld', ediSendState: 111 }, '已收货确认'],
  [{ billState: '0' }, '待提交'],
  [{ type: 'sortingStateCld', sortingState: null }, ''],
])('the state tag of %j reads %j', (props, text) => {
  expect(mount(QyStateTag, { props }).text()).toBe(text)
})

test('a filter tab shows and reports the choices of its list; without a list it is disabled', async () => {
  const tabs = mount(QyFilterTab, { props: { leftTabType: 'checkState', leftTabState: null } })
  const [left, right] = tabs.findAll('button')
  expect(left?.text()).toBe('审核状态全部')
  expect(right?.attributes('disabled')).toBeDefined()

  await left?.trigger('click')
  const sheet = tabs.getComponent(ActionSheet)
  sheet.vm.$emit('select', {}, 2)
  expect(tabs.emitted('on-left-tab-select')).toEqual([[{ id: '1', name: '已审核', type: 'success' }]])
  expect(left?.text()).toBe('审核状态全部')
})

function billButtons(count: number) {
  const run: string[] = []
  const buttons = Array.from({ length: count }, (_, index): BillButton => {
    const name = `b${index + 1}`
    return { name, show: true, type: 'primary', handler: () => run.push(name) }
  })
  return { run, buttons }
}

test.each([
  [0, 5, [], []],
  [5, 5, ['b1', 'b2', 'b3', 'b4', 'b5'], []],
  [6, 5, ['b1', 'b2', 'b3', 'b4', '更多'], ['b5', 'b6']],
  [5, 4, ['b1', 'b2', 'b3', '更多'], ['b4', 'b5']],
])('%i buttons with %i places', (count, maxBtn, row, sheet) => {
  const hidden: BillButton = { name: 'hidden', show: false, type: 'danger', handler: () => undefined }
  const bar = mount(QyBillBtn, { props: { billBtn: [hidden, ...billButtons(count).buttons], maxBtn } })
  expect(bar.findAll('button').map((button) => button.text())).toEqual(row)
  expect(bar.getComponent(ActionSheet).props('actions')).toMatchObject(sheet.map((name) => ({ name })))
})

test('a button runs its action, and one in the sheet runs when it is chosen', async () => {
  const { run, buttons } = billButtons(6)
  const bar = mount(QyBillBtn, { props: { billBtn: buttons } })
  await bar.findAll('button')[1]?.trigger('click')
  await bar.findAll('button')[4]?.trigger('click')
  const sheet = bar.getComponent(ActionSheet)
  expect(sheet.props('show')).toBe(true)
  sheet.vm.$emit('select', {}, 1)
  expect(run).toEqual(['b2', 'b6'])
})

const answers = vi.hoisted(() => [] as ((answer: unknown) => void)[])
vi.mock('@/server', () => ({ callApi: () => new Promise((resolve) => answers.push(resolve)) }))

test('the keypad reports each key with the new amount, and leaves the line alone', async () => {
  const data = { busUnitInAmount: 3 }
  const keypad = mount(QyItemNumberKeyboard, { props: { data, amountKey: 'busUnitInAmount', integer: true } })
  const press = (key: string) =>
    keypad
      .findAll('button')
      .find((button) => [button.text(), button.attributes('aria-label')].includes(key))
      ?.trigger('click')
  for (const key of ['5', '.', '删除']) await press(key)
  expect(keypad.emitted('input')).toEqual([['5'], ['.']])
  expect(keypad.emitted('change')).toEqual([['35'], ['3'], ['0']])
  expect(keypad.emitted('delete')).toHaveLength(1)
  expect(data).toEqual({ busUnitInAmount: 3 })
})

test('the units of a line are not offered after the user has moved on to another one', async () => {
  const line = (id: number) => ({ goodsDTO: { id }, unitDTO: { name: '箱' } })
  const keypad = mount(QyItemNumberKeyboard, { props: { data: line(1), unitEdit: true } })
  const sheet = keypad.getComponent(ActionSheet)

  await keypad.get('.unit').trigger('click')
  await keypad.setProps({ data: line(2) })
  answers[0]?.({ units: [{ name: '袋' }] })
  await flushPromises()
  expect(sheet.props('show')).toBe(false)

  await keypad.get('.unit').trigger('click')
  answers[1]?.({ units: [{ name: '瓶' }] })
  await flushPromises()
  expect(sheet.props()).toMatchObject({ show: true, actions: [{ name: '瓶' }] })
  sheet.vm.$emit('select', {}, 0)
  expect(keypad.emitted('on-unit-select')).toEqual([[{ name: '瓶' }, line(2)]])
})
