import { expect, it } from 'vitest'
import { openPopups } from '@/ui/popups/popups'
import type { PickerDefinition } from '../goods-picker/usePicker'
import { pickTicked } from './pickTicked'
import type { TickedRow } from './ticks'

interface Row extends TickedRow {
  amount?: number
  assistUnitAmount?: number
}

it('ticks a row whose amount follows from a typed second amount', () => {
  void pickTicked<Row>({
    keyOf: () => 'rice',
    amount: 'amount',
    findClasses: () => Promise.resolve([]),
    findRows: () => Promise.resolve([]),
    changeAssist: (row) => (row.amount = row.assistUnitAmount),
  })
  const { definition } = openPopups.at(-1)?.props as { definition: PickerDefinition<Row> }
  const row: Row = { uuid: 'rice', assistUnitAmount: 2 }
  definition.changeAssist?.(row)
  expect(row.checked).toBe(true)
})
