import { listOf } from './billStore'
import { issued, pricedLine, round, type LineFields } from './pickLines'
import { isFields, type Call } from './route'
import type { Fields } from './types'

const idOf = (record: unknown) => (isFields(record) ? record.id : undefined)

/** The materials for one unit of any product or dish, by goods code. */
export const recipe = { '1104': 0.5, '2001': 0.2 }

interface Explosion {
  chosen: string
  held: string
  /** The field with a chosen record's amount. */
  amount: string
  /** The warehouse that provides the materials. */
  house: Fields
  /** The field names of the bill's lines. */
  fields?: LineFields
}

/**
 * Converts chosen products or dishes into lines of materials: adds to the sent lines, or appends new ones.
 * Returns everything chosen so far under `held`.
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
    // The total is in the base unit, even if the line had another unit.
    if (line) {
      const before = Number(line[fields.amount]) * Number((line.unitDTO as Fields).value)
      Object.assign(line, { [fields.amount]: round(before + count * each), unitDTO: made.unitDTO })
    } else details.push(made)
  }
  return {
    billBom: [{ details, [held]: [...listOf(sent[held]), ...records.map((row) => ({ ...row, house }))] }],
  }
}
