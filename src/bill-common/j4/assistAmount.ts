import type { J4Line } from '@/core/pure/j4Lines'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { $qyToast } from '@/ui/messages'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import { refuseZero, WrongAmount, type AmountRow } from '../line-list/cell'
import type { BillLine, LineGoods } from '../lines'
import { round } from '../round'

interface Assist {
  assistUnit?: string
  assistUnitAmount?: number | string | null
}

interface AssistLine extends J4Line {
  additional?: Assist | null
}

/** Lines without a further record hold the amount themselves. */
const assistOf = (line: AssistLine): Assist => line.additional ?? (line as Assist)

/** The amount in the goods' second unit, for the cell of a `j4` line. */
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
 * For a picker, after each key: the amount follows. Where only whole numbers are counted, decimals are cut off. The point
 * stays until the row is left: without it, the next digit would make 25 of a typed 2.5.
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

/** The amount in the second unit as servers have it; it was typed, or comes with more decimals than are shown. */
export function roundAssist(line: AssistLine): void {
  const assist = assistOf(line)
  if (assist.assistUnitAmount != null) assist.assistUnitAmount = round(assist.assistUnitAmount)
}

/**
 * After the unit has changed. There are the same goods as before, and as many of them in their second unit, which may
 * have been counted: only an amount that is missing is found.
 */
export function completeAssist(line: J4Line, amountField: string): void {
  if (readNumber((line.additional ?? line).assistUnitAmount)) return
  $qyJ4Calculation.changeAssistAmount(line, amountField, 'amount')
}

/**
 * For a cell's `leave`: sends the focus to an assist amount that must be filled. With the name of the
 * amount, that holds only while the amount is above 0.
 */
export async function refuseLackingAssist(line: AssistLine, amountField?: string): Promise<void> {
  await $qyJ4Calculation.checkAssistAmount(line, amountField).catch(() => {
    throw new WrongAmount('assistUnitAmount')
  })
}

/**
 * For a cell's `leave`: neither the amount nor an assist amount that must be filled may stay at 0. The one
 * that was left is looked at first.
 */
export const needAmounts =
  <Line extends AssistLine & BillLine>(amount: keyof Line & string, message: string) =>
  async (line: Line, field: string): Promise<void> => {
    if (field === 'assistUnitAmount') await refuseLackingAssist(line)
    refuseZero(line, amount, message)
    await refuseLackingAssist(line)
  }

/** Lines without a further record that are counted in a second unit hold its name beside the amount. */
export function nameAssistUnit<Line extends AssistLine & BillLine>(line: Line): Line {
  const { hasAssistUnit, assistUnit } = line.goodsDTO ?? {}
  const isCounted = store.systemParams.sysOpenAssistUnitAmount && hasAssistUnit
  return isCounted && line.assistUnitAmount != null ? { ...line, assistUnit } : line
}

interface RowLine extends AssistLine {
  goodsDTO?: LineGoods | null
  /** The further record, while the line is a row of a goods picker. */
  setAside?: object | null
}

/** For goods pickers: a row holds the second amount itself, and null where the line has none yet. */
export const assistToRow = <Line extends AssistLine>(line: Line): Line => ({
  ...line,
  additional: null,
  setAside: line.additional,
  assistUnitAmount: line.additional ? line.additional.assistUnitAmount : null,
})

/** Puts the amount back into the further record. */
export function assistFromRow<Line extends AssistLine>(row: Line): Line {
  const { setAside = null, assistUnitAmount, ...line } = row as RowLine
  const { hasAssistUnit, assistUnit } = line.goodsDTO ?? {}
  const isCounted = store.systemParams.sysOpenAssistUnitAmount && hasAssistUnit && assistUnitAmount != null
  return {
    ...line,
    additional: isCounted ? { ...setAside, assistUnit, assistUnitAmount } : setAside,
  } as object as Line
}
