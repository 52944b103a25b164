import { expect, it } from 'vitest'
import { openPopups } from '@/ui/popups/popups'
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
