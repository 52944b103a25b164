import { j4LineMoney } from '@/bill-common/j4/j4LineMoney'
import type { LineUnit } from '@/bill-common/lines'
import { readNumber } from '@/core/pure/numbers'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import type { Line } from './record'

const amount = 'busUnitOutAmount'

export const money = {
  /** These bills know one price and one money of a line, both without tax. */
  ...j4LineMoney<Line>({ amount, price: 'price', money: 'outMoney' }, { pricesGifts: true }),

  /** Corrects the unit alone: the same number of them, for the same money. */
  changeUnit(line: Line, unit: LineUnit): void {
    line.unitDTO = unit
    if (readNumber(line[amount]) !== 0) $qyJ4Calculation.changeAssistAmount(line, amount, 'amount')
  },
}
