import type { BillCall } from './bill'
import { isFields, Refusal } from './route'
import type { Fields } from './types'

/** The stock of all goods in every warehouse, in base units. */
const STOCK = 500

const linesOf = (list: unknown): Fields[] => (Array.isArray(list) ? list.filter(isFields) : [])

const numberOf = (value: unknown) => Number(value ?? 0)

/** Warns about insufficient stock, unless the user has chosen to go on. */
export function checkStock({ body, bills, fields }: BillCall): void {
  if (fields.otherCheck !== 1) return
  const sent = isFields(body) ? body : {}
  const lines = [...bills.flatMap(({ details }) => details), ...linesOf(sent.detailMdf)]
  const asSent = [...new Map(lines.map((line) => [line.id, line])).values(), ...linesOf(sent.detailAdd)]
  const short = asSent.find(
    ({ busUnitOutAmount, unitDTO }) =>
      numberOf(busUnitOutAmount) * numberOf(isFields(unitDTO) && unitDTO.value) > STOCK,
  )
  if (short) throw new Refusal(`${String((short.goodsDTO as Fields).name)}库存不足`, 'otherCheck')
}
