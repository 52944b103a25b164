import type { J4Line } from '@/core/pure/j4Lines'
import { store } from '@/core/state/store'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import { WrongAmount, type AmountRow } from '../line-list/cell'

interface AssistLine extends J4Line {
  additional?: { assistUnit?: string; assistUnitAmount?: number | string } | null
}

/** The amount in the goods' second unit, for the cell of a `j4` line. */
export const assistAmountRow = <Line extends AssistLine>(
  more: Pick<AmountRow<Line>, 'locked' | 'change'>,
): AmountRow<Line> => ({
  label: '',
  field: 'assistUnitAmount',
  holder: ({ additional }) => additional,
  shown: ({ additional }) => Boolean(store.systemParams.sysOpenAssistUnitAmount && additional?.assistUnit),
  unit: ({ additional }) => additional?.assistUnit,
  decimals: () => (store.systemParams.sysAssistAmountDecimal === 1 ? store.sysPointSize : 0),
  ...more,
})

/**
 * For a cell's `leave`: sends the focus to an assist amount that must be filled. With the name of the
 * amount, that holds only while the amount is above 0.
 */
export async function refuseLackingAssist(line: AssistLine, amountField?: string): Promise<void> {
  await $qyJ4Calculation.checkAssistAmount(line, amountField).catch(() => {
    throw new WrongAmount('assistUnitAmount')
  })
}
