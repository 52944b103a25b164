import { divide, readNumber } from '@/core/pure/numbers'
import type { BillLine } from '../../lines'
import { round } from '../../round'

/** Moneys and prices of received goods, without their share of the freight. */
export interface FreightFigures {
  freightMoney?: number
  notFreightMoney?: number
  notFreightMoneyWithTax?: number
  notFreightPrice?: number
  notFreightTaxPrice?: number
}

interface FreightLine extends BillLine, FreightFigures {
  busUnitInAmount?: number | string
  inMoneyWithTax?: number | string
  tax?: number
  additional?: FreightFigures | null
}

/** For the `after` of `j4LineMoney`: works out the figures without freight. Gifts cost nothing, not even freight. */
export function splitFreight(line: Omit<FreightLine, 'additional'>, amount: unknown): void {
  if (line.giftFlag) {
    Object.assign(line, { freightMoney: 0, notFreightMoney: 0, notFreightMoneyWithTax: 0 })
    return
  }
  const count = readNumber(amount)
  const gross = round(round(line.inMoneyWithTax) - readNumber(line.freightMoney))
  const net = round(gross / (1 + readNumber(line.tax)))
  line.notFreightMoneyWithTax = gross
  line.notFreightTaxPrice = round(divide(gross, count))
  line.notFreightMoney = net
  line.notFreightPrice = round(divide(net, count))
}

/** Reads the freight figures, which the server keeps in `additional`. Call it before `read` rounds the amount. */
export function readFreight(line: FreightLine): void {
  const { additional, giftFlag } = line
  const amount = readNumber(line.busUnitInAmount)
  const notFreightMoney = round(additional?.notFreightMoney)
  const notFreightMoneyWithTax = round(additional?.notFreightMoneyWithTax)
  const priceOf = (sum: number, price: unknown) =>
    round((giftFlag ? undefined : divide(sum, amount)) ?? price)

  Object.assign(line, {
    freightMoney: round(additional?.freightMoney),
    notFreightMoney,
    notFreightMoneyWithTax,
    notFreightPrice: priceOf(notFreightMoney, additional?.notFreightPrice),
    notFreightTaxPrice: priceOf(notFreightMoneyWithTax, additional?.notFreightTaxPrice),
  })
}

/** Puts the freight figures back into `additional` before the line is sent. */
export function storeFreight(line: FreightLine): void {
  line.additional = {
    ...line.additional,
    freightMoney: round(line.freightMoney),
    notFreightMoney: round(line.notFreightMoney),
    notFreightMoneyWithTax: round(line.notFreightMoneyWithTax),
    notFreightPrice: round(line.notFreightPrice),
    notFreightTaxPrice: round(line.notFreightTaxPrice),
  }
}
