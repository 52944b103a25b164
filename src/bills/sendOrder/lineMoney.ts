import { readNumber } from '@/core/pure/numbers'
import { inEdition } from '@/bill-common/editions'
import { receiptMoney } from '@/bill-common/j4/receipts/receipt'
import type { Line } from './record'

/** Calculates the tax on farm produce from the money with tax. Only one customer needs it. */
function taxProduce(line: Line): void {
  const sign = line.additional?.cropsSign
  if (!sign || line.giftFlag || !inEdition('ED_ELDER')) return
  const rate = readNumber(line.tax)
  const added = rate / (1 + rate)
  const shares: Partial<Record<string, number>> = { 0: added, 1: rate, 2: added }
  const share = shares[sign] ?? 0
  const gross = readNumber(line.inMoneyWithTax)
  line.price = readNumber(line.taxPrice) * (1 - share)
  line.inMoney = gross * (1 - share)
  line.taxInMoney = gross * share
}

export const money = receiptMoney<Line>({ after: taxProduce })

/** Changes the tax rate. The price with tax stays; the net figures are recalculated. */
export function changeRate(line: Line, rate: number): void {
  line.tax = rate
  money.changeTaxPrice(line)
}
