import { j4LineMoney, type J4EditedField } from '@/core/pure/j4Lines'
import { divide, readNumber, unitFactor } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { LineUnit } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import type { StockInLine } from './record'

/** Prices and moneys are rounded like amounts on these bills. */
const money = j4LineMoney(
  {
    amount: 'busUnitInAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'tax',
    money: 'inMoney',
    moneyWithTax: 'inMoneyWithTax',
    taxMoney: 'taxInMoney',
  },
  { digits: () => store.sysPointSize },
)

/** What the line costs without its share of the freight. Where no price follows, it is 0. */
function splitFreight(line: StockInLine, amount: unknown = line.busUnitInAmount): void {
  const count = readNumber(amount)
  const gross = round(round(line.inMoneyWithTax) - readNumber(line.freightMoney))
  const net = round(gross / (1 + readNumber(line.tax)))
  line.notFreightMoneyWithTax = gross
  line.notFreightTaxPrice = round(divide(gross, count))
  line.notFreightMoney = net
  line.notFreightPrice = round(divide(net, count))
}

/** Brings the line into line with a price or a money that was edited. */
export function editMoney(line: StockInLine, field: Exclude<J4EditedField, 'amount'>, value: unknown): void {
  money.edit(field, value, line)
  splitFreight(line)
}

/** The money follows the amount; while goods are counted, the count stands for it. */
export function followAmount(line: StockInLine, amount: unknown = line.busUnitInAmount): void {
  money.edit('amount', amount, line)
  splitFreight(line, amount)
}

/** Gives the line an amount that nobody types: money and assist amount follow. */
export function setAmount(line: StockInLine, amount: unknown): void {
  line.busUnitInAmount = round(amount)
  followAmount(line)
  $qyJ4Calculation.changeAssistAmount(line, 'busUnitInAmount', 'amount')
}

/** The money of a line that is being counted belongs to the count. */
export function changeTax(line: StockInLine, rate: number): void {
  const { busUnitInAmount, scanAmount = busUnitInAmount } = line
  line.busUnitInAmount = scanAmount
  money.changeRate(line, rate)
  splitFreight(line)
  line.busUnitInAmount = busUnitInAmount
}

/** After the switch: a gift costs nothing, not even its freight, and keeps its prices for later. */
export function changeGift(line: StockInLine): void {
  if (!line.giftFlag) return editMoney(line, 'price', line.price)
  Object.assign(line, {
    inMoney: 0,
    inMoneyWithTax: 0,
    taxInMoney: 0,
    freightMoney: 0,
    notFreightMoney: 0,
    notFreightMoneyWithTax: 0,
  })
}

/** The same goods in another unit: the money stays, and amount and prices are converted. */
export function changeUnit(line: StockInLine, unit: LineUnit): void {
  const factor = unitFactor(line.unitDTO, unit)
  const hadAmount = readNumber(line.busUnitInAmount) > 0
  if (line.costTaxPrice && !hadAmount) line.costTaxPrice /= factor
  if (line.outOrderAmount) line.outOrderAmount *= factor
  money.changeUnit(line, unit)
  splitFreight(line)
  if (hadAmount) $qyJ4Calculation.changeAssistAmount(line, 'busUnitInAmount', 'amount')
}

/** Completes a line as it arrives: its prices follow from its moneys, which are exact. */
export function readLine(line: StockInLine): void {
  const { additional, giftFlag } = line
  const amount = readNumber(line.busUnitInAmount)
  const notFreightMoney = round(additional?.notFreightMoney)
  const notFreightMoneyWithTax = round(additional?.notFreightMoneyWithTax)
  const priceOf = (sum: unknown, price: unknown) =>
    round(giftFlag || amount === 0 ? price : readNumber(sum) / amount)

  Object.assign(line, {
    price: priceOf(line.inMoney, line.price),
    taxPrice: priceOf(line.inMoneyWithTax, line.taxPrice),
    notFreightPrice: priceOf(notFreightMoney, additional?.notFreightPrice),
    notFreightTaxPrice: priceOf(notFreightMoneyWithTax, additional?.notFreightTaxPrice),
    notFreightMoney,
    notFreightMoneyWithTax,
    freightMoney: round(additional?.freightMoney),
    busUnitInAmount: round(amount),
    rawAmount: round(line.rawAmount),
    inMoney: round(line.inMoney),
    inMoneyWithTax: round(line.inMoneyWithTax),
    taxInMoney: round(line.taxInMoney),
  })
}

/** The server keeps the figures without freight in the line's further record. */
export function storeFreight(line: StockInLine): void {
  line.additional = {
    ...line.additional,
    freightMoney: round(line.freightMoney),
    notFreightMoney: round(line.notFreightMoney),
    notFreightMoneyWithTax: round(line.notFreightMoneyWithTax),
    notFreightPrice: round(line.notFreightPrice),
    notFreightTaxPrice: round(line.notFreightTaxPrice),
  }
}
