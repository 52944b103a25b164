import { listOf } from './billStore'
import { issued, pricedLine, round, type LineFields } from './pickLines'
import { isFields, type Call } from './route'
import type { Fields } from './types'

const idOf = (record: unknown) => (isFields(record) ? record.id : undefined)

/** What every product and every dish is made of, for one of its units. */
export const recipe = { '1104': 0.5, '2001': 0.2 }

interface Explosion {
  chosen: string
  held: string
  /** The amount of a chosen record. */
  amount: string
  /** Where the materials come from. */
  house: Fields
  /** Those of the bill's lines. */
  fields?: LineFields
}

/**
 * Makes lines of chosen products or dishes: those that were sent, with the materials added to them, and new
 * ones. All that was ever chosen comes back under `held`.
 */
export function explode({ body }: Call, { chosen, held, amount, house, fields = issued }: Explosion) {
  const sent = isFields(body) ? body : {}
  const records = listOf(sent[chosen])
  const details = structuredClone(listOf(sent.details))
  const count = records.reduce((sum, record) => sum + Number(record[amount]), 0)
  for (const [code, each] of Object.entries(recipe)) {
    const made = pricedLine(code, round(count * each), fields, { outHouseDTO: house, additional: null })
    const line = details.find(
      ({ goodsDTO, outHouseDTO, changeType }) =>
        idOf(goodsDTO) === idOf(made.goodsDTO) && idOf(outHouseDTO) === house.id && changeType !== 'del',
    )
    // The total comes in the base unit, whatever the unit of the bill's line.
    if (line) {
      const before = Number(line[fields.amount]) * Number((line.unitDTO as Fields).value)
      Object.assign(line, { [fields.amount]: round(before + count * each), unitDTO: made.unitDTO })
    } else details.push(made)
  }
  return {
    billBom: [{ details, [held]: [...listOf(sent[held]), ...records.map((row) => ({ ...row, house }))] }],
  }
}
