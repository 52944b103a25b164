import { usualAmount, type AmountRow } from '../../line-list/cell'
import { chooseUnit } from '../../line-list/linePopups'
import type { BillLine, LineUnit } from '../../lines'
import { findAllUnits } from '../lookups'
import { isWeighed } from './weighedLocks'

interface OutLine extends BillLine {
  busUnitOutAmount?: number | string
  isWeightSign?: boolean
}

interface OutMoney<Line> {
  changeAmount(line: Line): void
  changeUnit(line: Line, unit: LineUnit): void
}

/** The cell row for an amount that leaves a warehouse, in a unit that can be changed. Weighed amounts are locked. */
export const outAmountRow = <Line extends OutLine>(
  money: OutMoney<Line>,
  more?: Pick<AmountRow<Line>, 'fixedUnit' | 'freeUnit' | 'changeUnit'>,
): AmountRow<Line> => ({
  ...usualAmount,
  field: 'busUnitOutAmount',
  holder: (line) => line,
  locked: isWeighed,
  change: money.changeAmount,
  changeUnit: async (line) => money.changeUnit(line, await chooseUnit(line, findAllUnits)),
  ...more,
})
