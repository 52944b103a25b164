import { readNumber } from '@/core/pure/numbers'
import { inEdition } from '@/bill-common/editions'
import { receiptMoney } from '@/bill-common/j4/receipt'
import type { Line } from './record'

/** One customer buys from farmers, whose produce is taxed by its gross money. */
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

/** The price with tax stays, and the net figures follow. */
export function changeRate(line: Line, rate: number): void {
  line.tax = rate
  money.changeTaxPrice(line)
}
