import { readNumber, unitFactor } from '@/core/pure/numbers'
import { readFreight, splitFreight } from '@/bill-common/j4/receipts/freight'
import { j4LineMoney } from '@/bill-common/j4/figures/j4LineMoney'
import type { LineUnit } from '@/bill-common/lines'
import type { Line } from './record'

/** On these bills, prices and money are rounded like amounts. */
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

/** Changes the tax rate. While goods are scanned, the money follows the count instead of the amount. */
export const changeTax = (line: Line, rate: number): void =>
  money.changeRate(line, rate, line.scanAmount === undefined ? undefined : 'scanAmount')

/** Changes the unit. The cost price is converted only if the line has no amount yet. */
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
