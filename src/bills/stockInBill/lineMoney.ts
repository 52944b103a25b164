import { readNumber, unitFactor } from '@/core/pure/numbers'
import { readFreight, splitFreight } from '@/bill-common/j4/freight'
import { j4LineMoney } from '@/bill-common/j4/j4LineMoney'
import type { LineUnit } from '@/bill-common/lines'
import type { Line } from './record'

/** Prices and moneys are rounded like amounts on these bills. */
export const money = j4LineMoney<Line>(
  {
    amount: 'busUnitInAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'tax',
    money: 'inMoney',
    moneyWithTax: 'inMoneyWithTax',
    taxMoney: 'taxInMoney',
  },
  { amounts: ['outOrderAmount'], after: splitFreight },
)

/** The money of a line that is being counted belongs to the count. */
export const changeTax = (line: Line, rate: number): void =>
  money.changeRate(line, rate, line.scanAmount === undefined ? undefined : 'scanAmount')

/** Only goods that have no amount yet take their cost along. */
export function changeUnit(line: Line, unit: LineUnit): void {
  const factor = unitFactor(line.unitDTO, unit)
  money.changeUnit(line, unit)
  if (line.costTaxPrice && !(readNumber(line.busUnitInAmount) > 0)) line.costTaxPrice /= factor
}

export function readLine(line: Line): void {
  readFreight(line)
  money.read(line)
  line.rawAmount = money.round(line.rawAmount)
}
