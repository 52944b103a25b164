import type { J4Line } from '@/core/pure/j4Lines'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { $qyToast } from '@/ui/messages'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { refuseZero, type AmountRow } from '../../line-list/cell'
import { WrongAmount } from '@/ui/rows/wrongAmount'
import type { BillLine, LineGoods } from '../../lines'
import { round } from '../../round'

interface Assist {
  assistUnit?: string
  assistUnitAmount?: number | string | null
}

interface AssistLine extends J4Line {
  additional?: Assist | null
}

/** Returns the record that holds the second amount: `additional`, or the line itself where it has none. */
const assistOf = (line: AssistLine): Assist => line.additional ?? (line as Assist)

/** The cell row of a `j4` line for the amount in the goods' second unit. */
export const assistAmountRow = <Line extends AssistLine>(
  more: Pick<AmountRow<Line>, 'locked' | 'change'> & { label?: string },
): AmountRow<Line> => ({
  label: '',
  field: 'assistUnitAmount',
  holder: assistOf,
  shown: (line) => Boolean(store.systemParams.sysOpenAssistUnitAmount && assistOf(line).assistUnit),
  unit: (line) => assistOf(line).assistUnit,
  decimals: () => (store.systemParams.sysAssistAmountDecimal === 1 ? store.sysPointSize : 0),
  ...more,
})

/**
 * Runs after each key that is typed into a picker's second amount: the first amount follows. Where the second
 * amount must be a whole number, its decimals are cut off, but the point stays until the row is left: without
 * it, typing 2.5 would give 25.
 */
export function typeAssistAmount(
  row: J4Line,
  amountField: string,
  follow: () => void = () => void $qyJ4Calculation.changeAssistAmount(row, amountField, 'assistAmount'),
): void {
  const [whole = '', decimals] = String(row.assistUnitAmount).split('.')
  if (decimals !== undefined && store.systemParams.sysAssistAmountDecimal !== 1) {
    void $qyToast.top('辅助数量不允许输入小数!')
    row.assistUnitAmount = `${whole}.`
  }
  follow()
}

/** Rounds the second amount for the server: it may be typed text, or have more decimals than are shown. */
export function roundAssist(line: AssistLine): void {
  const assist = assistOf(line)
  if (assist.assistUnitAmount != null) assist.assistUnitAmount = round(assist.assistUnitAmount)
}

/** Runs after a change of unit. The second amount may have been counted, so only a missing one is worked out. */
export function completeAssist(line: J4Line, amountField: string): void {
  if (readNumber((line.additional ?? line).assistUnitAmount)) return
  $qyJ4Calculation.changeAssistAmount(line, amountField, 'amount')
}

/**
 * For a cell's `leave`: puts the focus into a second amount that must be filled in. With `amountField`, only
 * while that amount is above 0.
 */
export async function refuseLackingAssist(line: AssistLine, amountField?: string): Promise<void> {
  await $qyJ4Calculation.checkAssistAmount(line, amountField).catch(() => {
    throw new WrongAmount('assistUnitAmount')
  })
}

/**
 * For a cell's `leave`: refuses 0 as the amount, and as a second amount that must be filled in. The field
 * that the user leaves is checked first.
 */
export const needAmounts =
  <Line extends AssistLine & BillLine>(amount: keyof Line & string, message: string) =>
  async (line: Line, field: string): Promise<void> => {
    if (field === 'assistUnitAmount') await refuseLackingAssist(line)
    refuseZero(line, amount, message)
    await refuseLackingAssist(line)
  }

/** Adds the name of the second unit to lines that hold their second amount themselves, without `additional`. */
export function nameAssistUnit<Line extends AssistLine & BillLine>(line: Line): Line {
  const { hasAssistUnit, assistUnit } = line.goodsDTO ?? {}
  const isCounted = store.systemParams.sysOpenAssistUnitAmount && hasAssistUnit
  return isCounted && line.assistUnitAmount != null ? { ...line, assistUnit } : line
}

interface RowLine extends AssistLine {
  goodsDTO?: LineGoods | null
  /** The line's `additional`, kept here while the line is a row of a goods picker. */
  setAside?: object | null
}

/** Turns a line into a picker's row, which holds the second amount itself: null where the line has none yet. */
export const assistToRow = <Line extends AssistLine>(line: Line): Line => ({
  ...line,
  additional: null,
  setAside: line.additional,
  assistUnitAmount: line.additional ? line.additional.assistUnitAmount : null,
})

/** Turns a picker's row back into a line, with the second amount in `additional`. */
export function assistFromRow<Line extends AssistLine>(row: Line): Line {
  const { setAside = null, assistUnitAmount, ...line } = row as RowLine
  const { hasAssistUnit, assistUnit } = line.goodsDTO ?? {}
  const isCounted = store.systemParams.sysOpenAssistUnitAmount && hasAssistUnit && assistUnitAmount != null
  return {
    ...line,
    additional: isCounted ? { ...setAside, assistUnit, assistUnitAmount } : setAside,
  } as object as Line
}
