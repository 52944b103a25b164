import { goods } from './data/goods'
import { billLine, round } from './pickLines'
import type { Fields } from './types'

/** What the books of every warehouse say of some goods, in their base unit. */
export const stockOf = (code: string): number => Number(code) % 20

/** A line of a stock-taking. The books and a part of the count are in the base unit, the rest in packs if there are any. */
export function checkLine(code: string, fields: Fields = {}): Fields {
  const { goodsDTO, unitDTO, price } = billLine(code)
  const { units = [], hasAssistUnit, assistUnit } = goods.find((known) => known.code === code) ?? {}
  return {
    goodsDTO,
    unitDTO,
    goodsBusUnit: unitDTO,
    goodsCheckUnit: units[1] ?? unitDTO,
    accountAmount: stockOf(code),
    accountMoney: round(stockOf(code) * Number(price)),
    ...(hasAssistUnit && { assistUnit }),
    ...fields,
  }
}
