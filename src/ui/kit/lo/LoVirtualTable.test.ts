import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { defineComponent, ref, useTemplateRef } from 'vue'
import LoVirtualTable from './LoVirtualTable.vue'
import LoVirtualTableColumn from './LoVirtualTableColumn.vue'
import type { TableColumn, TableRow } from './virtual-table/columns'

const makeRows = (count: number): TableRow[] =>
  Array.from({ length: count }, (_, index) => ({ name: `item ${index}`, amount: index, price: 2 }))

async function mountTable(frozenCol = 'name', sumCol = ['amount']) {
  const columns = ref([
    { prop: 'name', visiable: true },
    { prop: 'amount', visiable: true },
    { prop: 'price', visiable: true },
  ])
  const events: unknown[][] = []
  const wrapper = mount(
    defineComponent({
      components: { LoVirtualTable, LoVirtualTableColumn },
      setup: () => ({
        columns,
        frozenCol,
        sumCol,
        table: useTemplateRef('table'),
        note: (...event: unknown[]) => events.push(event),
      }),
      template: `
        <LoVirtualTable ref="table" sort :frozenCol="frozenCol" :sumCol="sumCol"
          @on-cell-click="(row, index) => note('cell', row.initRowIndex, index)"
          @on-row-click="(row, index) => note('row', row.initRowIndex, index)"
          @on-sort="(column) => note(column.prop, column.getSort())">
          <LoVirtualTableColumn v-for="column in columns" :key="column.prop" v-bind="column" :label="column.prop">
            <template v-if="column.prop === 'price'" #default="{ row, index }">
              <b v-if="index">{{ row.price }} each</b>
            </template>
          </LoVirtualTableColumn>
        </LoVirtualTable>`,
    }),
  )
  const table = wrapper.findComponent(LoVirtualTable)
  await table.vm.initGrid(makeRows(500))
  const texts = (selector: string) => wrapper.findAll(selector).map((cell) => cell.text())
  return { wrapper, table, columns, events, texts }
}

test('draws the rows near the view, each column in its part', async () => {
  const { texts } = await mountTable()
  expect(texts('.drawn .frozen .lo-table-cell')).toEqual(makeRows(40).map(({ name }) => name))
  // The first row's template is empty, so its cell shows the plain value.
  expect(texts('.drawn .moving .lo-table-cell').slice(0, 4)).toEqual(['0', '2', '1', '2 each'])
  expect(texts('.sum .lo-table-cell')).toEqual(['合计', String((499 * 500) / 2), ''])
})

test('without a frozen column, the first one holds the label of the sums; hidden columns have no sum', async () => {
  const { texts, columns, wrapper } = await mountTable('nothing')
  expect(wrapper.find('.frozen').exists()).toBe(false)
  expect(texts('.sum .lo-table-cell')[0]).toBe('合计')

  columns.value = columns.value.map((column) => ({ ...column, visiable: column.prop !== 'amount' }))
  await wrapper.vm.$nextTick()
  expect(wrapper.find('.sum').exists()).toBe(false)
})

test('the table locks the list that it gets, and shows changed fields of the same rows', async () => {
  const { table, texts } = await mountTable()
  const rows = makeRows(2)
  await table.vm.initGrid(rows)
  expect(() => rows.push({})).toThrow(TypeError)

  Object.assign(rows[0] ?? {}, { name: 'renamed' })
  await table.vm.initGrid([...rows])
  expect(texts('.drawn .frozen .lo-table-cell')).toEqual(['renamed', 'item 1'])

  await table.vm.initGrid()
  expect(texts('.drawn .lo-table-cell')).toEqual([])
  expect(texts('.sum .lo-table-cell')[1]).toBe('0')
})

test('reports taps with the place among the drawn rows', async () => {
  const { wrapper, events } = await mountTable()
  await wrapper.findAll('.drawn .moving .lo-table-row')[4]?.find('.lo-table-cell').trigger('click')
  expect(events).toEqual([
    ['cell', 4, 4],
    ['row', 4, 4],
  ])
})

test('sorting marks go up, down, up, and only one column has one', async () => {
  const { wrapper, events, table } = await mountTable()
  const tapHead = (index: number) => wrapper.findAll('.lo-table-head-cell')[index]?.trigger('click')
  for (const index of [1, 1, 1, 2]) await tapHead(index)
  expect(events).toEqual([
    ['amount', 'up'],
    ['amount', 'down'],
    ['amount', 'up'],
    ['price', 'up'],
  ])
  expect(table.vm.columnArr.map((column: TableColumn) => column.getSort())).toEqual([
    undefined,
    undefined,
    'up',
  ])
})

test('a parent that replaces the columns sees only the new ones', async () => {
  const { wrapper, table, columns, texts } = await mountTable()
  table.vm.columnArr = []
  columns.value = [{ prop: 'other', visiable: true }]
  await wrapper.vm.$nextTick()
  expect(texts('.lo-table-head-cell')).toEqual(['other'])
})
