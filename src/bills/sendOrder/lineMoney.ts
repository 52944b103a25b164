import { divide, readNumber } from '@/core/pure/numbers'
import { inEdition } from '@/bill-common/editions'
import { receiptMoney } from '@/bill-common/j4/receipt'
import type { DeliveryLine } from './record'

/** One customer buys from farmers, whose produce is taxed by its gross money. */
function taxProduce(line: DeliveryLine, amount: unknown): void {
  const sign = line.additional?.cropsSign
  if (!sign || line.giftFlag || !inEdition('ED_ELDER')) return
  const gross = readNumber(line.inMoneyWithTax)
  const rate = readNumber(line.tax)
  const taxes: Partial<Record<string, number>> = {
    0: (gross / (1 + rate)) * rate,
    1: gross * rate,
    2: (gross / (1 + rate)) * rate,
  }
  const tax = taxes[sign] ?? 0
  line.inMoney = gross - tax
  line.price = divide(line.inMoney, readNumber(amount)) ?? line.price
  line.taxInMoney = tax
}

export const money = receiptMoney<DeliveryLine>({ after: taxProduce })

/** The price with tax stays, and the net figures follow. */
export function changeRate(line: DeliveryLine, rate: number): void {
  line.tax = rate
  money.changeTaxPrice(line)
}
