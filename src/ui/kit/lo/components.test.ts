/*
 * Mounts components of the kit one at a time and plays both sides: the user through DOM events or
 * events of the inner Vant sheet, and the parent through props and listeners. The assertions check
 * what is shown and which events reach the parent, including some that must stay away. No real
 * parent reacts here, so a prop changes only when a test calls `setProps`. Vue updates the DOM
 * asynchronously, hence the awaits between an action and its check.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { ActionSheet } from 'vant'
import { expect, test, vi } from 'vitest'
import { h, nextTick } from 'vue'
import { router } from '@/core/router'
import LoActionSheet from './LoActionSheet.vue'
import LoCell from './LoCell.vue'
import LoHeader from './LoHeader.vue'
import LoImg from './LoImg.vue'
import LoSwitch from './LoSwitch.vue'
import LoTable from './LoTable.vue'
import LoTableColumn from './LoTableColumn.vue'

test('a picture that fails is loaded once more, then the default one replaces it until the address changes', async () => {
  const picture = mount(LoImg, { props: { src: ['http://d/1.png', 'http://d/2.png'] } })
  const address = () => picture.get('img').attributes('src')
  await picture.get('img').trigger('error')
  // The first failure keeps the first address: the second entry of the list isn't used as a
  // fallback.
  expect(address()).toBe('http://d/1.png')
  await picture.get('img').trigger('error')
  expect(address()).not.toContain('http://d')
  await picture.setProps({ src: 'http://d/3.png' })
  expect(address()).toBe('http://d/3.png')
})

test('an action sheet answers with a new choice only', async () => {
  const sheet = mount(LoActionSheet, {
    props: {
      actions: [
        { id: 1, name: '公斤' },
        { id: 2, name: '箱' },
      ],
    },
  })
  const answered = vi.fn()
  const choose = async (index: number) => {
    sheet.getComponent(ActionSheet).vm.$emit('select', {}, index)
    // The answer passes through a promise. Without these waits, the negative check below would
    // hold even if an answer were on its way.
    await nextTick()
    await nextTick()
  }

  void sheet.vm.doSelect(1).then(answered)
  await choose(0)
  expect(answered).not.toHaveBeenCalled()

  // Both calls share one mock: if the first promise were settled by this choice too, the count
  // would be two.
  void sheet.vm.doSelect(1).then(answered)
  await choose(1)
  expect(answered).toHaveBeenCalledExactlyOnceWith({ id: 2, name: '箱' })
  expect(sheet.emitted('select')).toBeUndefined()

  void sheet.vm.doSelect().then(answered)
  await nextTick()
  // Closing without a choice drops the pending question. The choice made after reopening through
  // `value` is therefore emitted as `select`, and the count of answers stays at one.
  sheet.getComponent(ActionSheet).vm.$emit('update:show', false)
  await nextTick()
  await sheet.setProps({ value: true })
  await choose(0)
  expect(answered).toHaveBeenCalledOnce()
  expect(sheet.emitted('select')).toEqual([[{ id: 1, name: '公斤' }]])
})

test('the parent can open the sheet again as soon as it gets the choice', async () => {
  const sheet = mount(LoActionSheet, {
    props: {
      value: true,
      actions: [{ id: 1, name: '公斤' }],
      'onUpdate:value': (shown) => sheet.setProps({ value: shown }),
      // This works only if the closing is reported before the choice: in the other order, false
      // would arrive last and shut the sheet again.
      onSelect: () => sheet.setProps({ value: true }),
    },
  })
  const controls = sheet.getComponent(ActionSheet)
  controls.vm.$emit('select', {}, 0)
  await flushPromises()
  expect(sheet.emitted('input')).toEqual([[false]])
  expect(controls.props('show')).toBe(true)
})

test('the back arrow goes back, or only reports where the screen decides', async () => {
  const back = vi.spyOn(router, 'back').mockImplementation(() => {})
  const header = mount(LoHeader, { props: { title: '称重器', rightOptions: {} } })
  expect(header.findAll('button')).toHaveLength(1)
  await header.get('button').trigger('click')
  await header.setProps({ leftOptions: { preventGoBack: true } })
  await header.get('button').trigger('click')
  // Two clicks give one call and one event, because `preventGoBack` replaces the navigation with
  // the event.
  expect(back).toHaveBeenCalledOnce()
  expect(header.emitted('on-click-back')).toHaveLength(1)
})

test('a disabled cell and a read-only switch report no change', async () => {
  const cell = mount(LoCell, { props: { title: '仓库', isClear: true, disabled: true } })
  await cell.trigger('click')
  await cell.get('button').trigger('click')
  expect(cell.emitted()).not.toHaveProperty('on-clear')
  expect(cell.emitted('click')).toBeUndefined()
  await cell.setProps({ disabled: false })
  await cell.get('button').trigger('click')
  expect(cell.emitted('on-clear')).toHaveLength(1)
  // The clear button sits inside the cell, yet its click must not count as a click on the cell.
  expect(cell.emitted('click')).toBeUndefined()

  const toggle = mount(LoSwitch, { props: { value: true, readonly: true } })
  await toggle.get('[role="switch"]').trigger('click')
  expect(toggle.emitted('change')).toBeUndefined()
  expect(toggle.emitted('click')).toHaveLength(1)
})

test('a table sums its columns, reading each value as a number', async () => {
  const table = mount(LoTable, {
    props: {
      tableData: [{ name: '番茄', amount: 1 }, { name: '土豆', amount: 2 }, { amount: '3' }],
      showSummary: true,
    },
    slots: {
      default: () => [
        h(LoTableColumn, { prop: 'name', label: '品项' }),
        h(LoTableColumn, { prop: 'amount', formatter: (_row, _column, value) => `${value}斤` }),
      ],
    },
  })
  await nextTick()
  expect(table.findAll('.body .plain-cell').at(1)?.text()).toBe('1斤')
  // 1 + 2 + '3' gives 6, where joining text would give '33'. The sum appears without the
  // formatter's unit.
  expect(table.findAll('.row').at(-1)?.text()).toBe('合计6')
  await table.get('.body .plain-cell').trigger('click')
  // The keys stand in the order of first emission, so the cell reports before its row.
  expect(Object.keys(table.emitted()).slice(0, 2)).toEqual(['cellClick', 'rowClick'])
})
