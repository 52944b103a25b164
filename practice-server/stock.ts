import type { BillCall } from './bill'
import { isFields, Refusal } from './route'
import type { Fields } from './types'

/** Nobody ever has more than this many base units of anything. */
const STOCK = 500

const linesOf = (list: unknown): Fields[] => (Array.isArray(list) ? list.filter(isFields) : [])

const numberOf = (value: unknown) => Number(value ?? 0)

/** Warns of goods that run out, until the user wants to send them all the same. */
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
