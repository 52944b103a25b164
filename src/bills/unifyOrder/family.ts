import { billFamilies } from '@/core/pure/billFamilies'
import { readNumber } from '@/core/pure/numbers'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isOpen } from '@/bill-common/j4/j4Header'
import { houseOf, roundMoneys } from '@/bill-common/j4/receipts/receipt'
import { isWeighed } from '@/bill-common/j4/lines/weighedLocks'
import { round } from '@/bill-common/round'
import { money } from './lineMoney'
import { isAccepted, isFromReturn, type Header, type Line } from './record'

/** Completes a line read from the server. Missing prices are calculated from the moneys. */
function prepareLine(line: Line): void {
  const amount = readNumber(line.busUnitInAmount)
  const priceOf = (price: unknown, sum: unknown) =>
    amount === 0 ? round(price) : readNumber(price) || round(readNumber(sum) / amount)
  Object.assign(line, {
    price: priceOf(line.price, line.inMoney),
    taxPrice: priceOf(line.taxPrice, line.inMoneyWithTax),
    busUnitInAmount: round(amount),
    rawAmount: round(line.rawAmount),
  })
  roundMoneys([line])
  money.remember(line)
}

export const unifyOrder = defineJ4Family<Header, Line, 'distributionInBill'>({
  ...billFamilies.unifyOrder,
  user: 'query',
  userOf: { read: 'none', weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both' },
  isStorable: (header) => isOpen(header) && !isFromReturn(header),
  houseOf,
  prepareLine,
  figures: money.figures,
  fixesFigures: (line) => isAccepted(line) || isWeighed(line),
  // Lines are never added.
  sentContent: ({ detailAdd: _none, ...content }) => content,
  completeLines: roundMoneys,
})
