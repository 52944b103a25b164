import { newLineKey } from '@/core/pure/keys'
import { readNumber, unitFactor } from '@/core/pure/numbers'
import { isLive, markEdited, type BillLine, type House } from '../lines'

/** What the server makes of chosen recipes or dishes: the bill's lines with new totals, and new ones. */
export interface MaterialRules<Line extends BillLine> {
  amount: keyof Line & string
  houseOf(line: Line): House | null | undefined
  /** A line of which the bill has removed the goods comes back; otherwise it stays removed. */
  revives?: boolean
  /** Gives a line its new total, in the unit that it has. */
  take(line: Line, total: number, material: Line): void
}

/** Takes what the server has made of recipes over into the bill's lines, and gives all of them. */
export function takeMaterials<Line extends BillLine>(
  lines: readonly Line[],
  materials: readonly Line[],
  { amount, houseOf, revives, take }: MaterialRules<Line>,
): Line[] {
  const all = [...lines]
  for (const material of materials) {
    const ofGoods = all.filter(
      (line) => houseOf(line)?.id === houseOf(material)?.id && line.goodsDTO?.id === material.goodsDTO?.id,
    )
    const itself = material.id ? ofGoods.find(({ id }) => id === material.id) : undefined
    // Removed goods that are needed again go to the live line beside them, if there is one.
    const isNeeded = revives && readNumber(material[amount]) > 0
    const live = ofGoods.find(isLive)
    const line = itself && (isLive(itself) || !isNeeded) ? itself : (live ?? ofGoods[0])
    if (!line) {
      all.push({ ...material, uuid: newLineKey(), changeType: 'add' })
      continue
    }
    const total = readNumber(material[amount]) * unitFactor(material.unitDTO, line.unitDTO)
    // All lines come back, also those that no recipe has touched.
    if (isLive(line) ? total === readNumber(line[amount]) : !isNeeded) continue
    if (!isLive(line)) line.changeType = 'edit'
    take(line, total, material)
    markEdited(line)
  }
  return all
}
