import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { store } from '@/core/state/store'
import type { Named } from '../family'
import type { AmountRow, CellText } from '../line-list/cell'
import type { TickedLine } from '../line-list/useTicks'
import type { LineGoods } from '../lines'
import { round } from '../round'

/** Ordered goods, and how much of them is to be supplied now. */
export interface DispatchLine extends TickedLine {
  id: string
  /** The supplier. A record without an id means that there is none. */
  supplierDTO?: Named | null
  priceWithTax?: number | null
  busUnitAmount?: number
  waitAmount?: number | string
  /** The name of the second unit, for goods that have one. */
  assistUnit?: string
  assistUnitAmount?: number
}

export interface GoodsSupplier extends Named {
  priceWithTax?: number | null
}

/** The second amount to be supplied now, as a family's lines hold it. */
export interface SecondAmount<Line extends DispatchLine> {
  field: keyof Line & string
  /** Returns the record with the rules of the second unit. */
  rulesOf: (line: Line) => Pick<LineGoods, 'hasAssistUnit' | 'assistUnitRatio'> | null | undefined
}

const usesSecondUnit = ({ assistUnit }: DispatchLine) =>
  Boolean(store.systemParams.sysOpenAssistUnitAmount && assistUnit)

/** Rounds the figures of a line from the server, and sets a missing second amount. */
export function settleFigures<Line extends DispatchLine>(
  line: Line,
  second: SecondAmount<Line>,
  figures: readonly (keyof Line & string)[],
): void {
  const rounded = Object.fromEntries(figures.map((field) => [field, round(line[field])]))
  Object.assign(line, rounded)
  const { sysOpenAssistUnitAmount, sysAssistAmountMustFill } = store.systemParams
  if (!sysOpenAssistUnitAmount || Number(line[second.field])) return
  Object.assign(line, { [second.field]: sysAssistAmountMustFill && line.assistUnit ? 1 : 0 })
}

/** Updates the other amount after one was edited, if the server's parameters say so. */
export function followEdit<Line extends DispatchLine>(
  line: Line,
  { field, rulesOf }: SecondAmount<Line>,
  edited: 'amount' | 'assistAmount',
): void {
  const { waitAmount, unitDTO } = line
  const figures = { waitAmount, unitDTO, goodsDTO: rulesOf(line), assistUnitAmount: line[field] }
  if (!$qyJ4Calculation.changeAssistAmount(figures, 'waitAmount', edited)) return
  Object.assign(line, { waitAmount: figures.waitAmount, [field]: figures.assistUnitAmount })
}

/** The rows for the supplier, which the user can choose on some lines. Only a choice counts as an edit. */
export const supplierRows = <Line extends DispatchLine>(
  isOpen: (line: Line) => boolean,
  choose: (line: Line) => unknown,
): CellText<Line>[] => {
  const row = { label: '供货商：', text: ({ supplierDTO }: Line) => supplierDTO?.name }
  return [
    { ...row, shown: (line) => !isOpen(line) },
    { ...row, shown: isOpen, view: choose, hasArrow: true },
  ]
}

/** The rows for the amounts to be supplied now, in both units. */
export function amountRows<Line extends DispatchLine>(
  second: SecondAmount<Line>,
  orderedLabel: string,
): (AmountRow<Line> | CellText<Line>)[] {
  return [
    {
      label: '本次分派数量：',
      field: 'waitAmount',
      unit: ({ unitDTO }) => unitDTO?.name,
      change: (line) => followEdit(line, second, 'amount'),
    },
    { label: orderedLabel, shown: usesSecondUnit, text: ({ assistUnitAmount }) => assistUnitAmount },
    {
      label: '本次分派辅助数量：',
      field: second.field,
      shown: usesSecondUnit,
      decimals: () => (store.systemParams.sysAssistAmountDecimal === 1 ? store.sysPointSize : 0),
      change: (line) => followEdit(line, second, 'assistAmount'),
    },
  ]
}
