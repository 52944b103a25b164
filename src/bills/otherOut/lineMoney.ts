import { j4LineMoney } from '@/bill-common/j4/j4LineMoney'
import type { LineUnit } from '@/bill-common/lines'
import { readNumber } from '@/core/pure/numbers'
import { $qyJ4Calculation } from '@/bill-common/j4/j4Calculation'
import type { Line } from './record'

const amount = 'busUnitOutAmount'

export const money = {
  /** These lines have a single price and a single money field, both without tax. */
  ...j4LineMoney<Line>({ amount, price: 'price', money: 'outMoney' }, { pricesGifts: true }),

  /** Corrects a wrong unit: amount and money keep their numbers. */
  changeUnit(line: Line, unit: LineUnit): void {
    line.unitDTO = unit
    if (readNumber(line[amount]) !== 0) $qyJ4Calculation.changeAssistAmount(line, amount, 'amount')
  },
}
