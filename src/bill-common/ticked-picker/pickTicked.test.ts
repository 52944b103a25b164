import { expect, it } from 'vitest'
import { openPopups } from '@/ui/popups/popups'
import type { ClassedList } from '../goods-picker/useClassedList'
import type { PickerDefinition } from '../goods-picker/usePicker'
import { pickTicked } from './pickTicked'
import type { TickedRow } from './ticks'

interface Row extends TickedRow {
  amount?: number
  assistUnitAmount?: number
}

it.each([
  { what: 'ticks a row whose amount follows from a typed second amount', follows: true, checked: false },
  { what: 'keeps the tick if the amount stays at 0', follows: false, checked: true },
])('$what', ({ follows, checked }) => {
  void pickTicked<Row>({
    keyOf: () => 'rice',
    amount: 'amount',
    findClasses: () => Promise.resolve([]),
    findRows: () => Promise.resolve([]),
    changeAssist: (row) => follows && (row.amount = row.assistUnitAmount),
  })
  const { definition } = openPopups.at(-1)?.props as { definition: PickerDefinition<Row> }
  const row: Row = { uuid: 'rice', assistUnitAmount: 2, checked }
  definition.changeAssist?.(row)
  expect(row.checked).toBe(true)
})

it('also ticks the rows of a page that arrives while all rows are being found', async () => {
  const rice: Row = { uuid: 'rice' }
  const oil: Row = { uuid: 'oil' }
  const list = { data: [] as Row[] }
  void pickTicked<Row>({
    keyOf: ({ uuid }) => uuid,
    findClasses: () => Promise.resolve([]),
    findRows: () => Promise.resolve([]),
    bulk: [{ text: '全选', find: () => Promise.resolve([rice, oil]) }],
  })
  const { definition } = openPopups.at(-1)?.props as { definition: PickerDefinition<Row> }
  const shown = (rows: Row[]) => (list.data = rows.map((row) => definition.ticks?.rowFor(row) ?? row))
  shown([rice])
  const ticking = definition.buttons?.(list as ClassedList<Row>)[0]?.run()
  shown([rice, oil])
  await ticking
  expect(list.data.map(({ checked }) => checked)).toEqual([true, true])
})
