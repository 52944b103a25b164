import type { CloudLineCalculator } from '@/core/state/calculation'
import { repairZero, type AmountRow, type CellDefinition } from '../line-list/cell'
import type { InBoundLine } from './inBoundLine'

/** The cell row for a line's amount, in a unit that can be changed. */
export const amountRow = <Line extends InBoundLine>(
  rules: Pick<AmountRow<Line>, 'change' | 'changeUnit' | 'fixedUnit'>,
): AmountRow<Line> => ({
  label: '数量：',
  field: 'busUnitInAmount',
  unit: ({ unitDTO }) => unitDTO?.name,
  ...rules,
})

/** The cell row for the amount in the goods' second unit, if they have one. */
export const assistRow: AmountRow<InBoundLine> = {
  label: '辅助数量：',
  field: 'inAssistAmount',
  unit: ({ assistUnit }) => assistUnit,
  shown: ({ assistUnit }) => Boolean(assistUnit),
}

export function repairAmounts(line: InBoundLine): void {
  repairZero(line, 'busUnitInAmount', '数量不能为0!')
  if (line.goodsDTO?.assistUnitFlag) repairZero(line, 'inAssistAmount', '辅助数量不能为0!')
}

/** Returns a cell's `leave`, which corrects amounts of 0. Typed moneys stay unless the amount has changed. */
export const leaveAmount =
  <Line extends InBoundLine>(
    { changeAmount }: Pick<CloudLineCalculator, 'changeAmount'>,
    repair: (line: Line) => void = repairAmounts,
  ): CellDefinition<Line>['leave'] =>
  (line, _field, before = { ...line }) => {
    repair(line)
    if (line.busUnitInAmount !== before.busUnitInAmount) changeAmount(line)
  }
