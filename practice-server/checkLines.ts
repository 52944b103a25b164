import { goods } from './data/goods'
import { billLine, round } from './pickLines'
import type { Fields } from './types'

/** Returns the booked stock of goods in any warehouse, in base units. */
export const stockOf = (code: string): number => Number(code) % 20

/**
 * A line of a stocktake. The books are in base units; the count is in base units and, for
 * goods that have them, packs.
 */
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
