import { readNumber } from '@/core/pure/numbers'
import type { IssueLossLine } from './issueLossLine'
import { j4LineMoney } from './j4LineMoney'

/** The moneys of a department issue or a loss report. The tax is the server's. */
export const issueLossMoney = j4LineMoney<IssueLossLine>(
  {
    amount: 'busUnitOutAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'tax',
    money: 'outMoney',
    moneyWithTax: 'outMoneyWithTax',
  },
  { keepsMoneys: true, emptiesNetOnly: true },
)

/** The moneys after each key: an empty field counts as 0. */
export const followTyped = (line: IssueLossLine, typed: unknown): void =>
  issueLossMoney.followAmount(line, readNumber(typed))
