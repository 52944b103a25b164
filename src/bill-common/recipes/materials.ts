import { newLineKey } from '@/core/pure/keys'
import { readNumber, unitFactor } from '@/core/pure/numbers'
import { isLive, markEdited, sentLines, type BillLine, type House } from '../lines'

/** How a bill takes over the server's answer to chosen recipes or dishes: its lines with new totals, and new ones. */
export interface MaterialRules<Line extends BillLine> {
  amount: keyof Line & string
  houseOf(line: Line): House | null | undefined
  /** Gives a line its new total, which is in the line's own unit. */
  take(line: Line, total: number, material: Line): void
}

/** Returns the lines to which the server adds materials. Removed ones start at 0, in case their goods are needed. */
export const linesToAddTo = <Line extends BillLine>(lines: readonly Line[], amount: keyof Line): Line[] =>
  sentLines(
    lines.map((line) => (isLive(line) ? line : { ...line, [amount]: 0 })),
    'goodsUUid',
  )

/** Takes the server's answer over into the bill's lines, and returns all of them. A removed line may come back. */
export function takeMaterials<Line extends BillLine>(
  lines: readonly Line[],
  materials: readonly Line[],
  { amount, houseOf, take }: MaterialRules<Line>,
): Line[] {
  const all = [...lines]
  for (const material of materials) {
    const ofGoods = all.filter(
      (line) => houseOf(line)?.id === houseOf(material)?.id && line.goodsDTO?.id === material.goodsDTO?.id,
    )
    const itself = material.id ? ofGoods.find(({ id }) => id === material.id) : undefined
    // Removed goods that are needed again are added to another line of the same goods, if there is one.
    const isNeeded = readNumber(material[amount]) > 0
    const live = ofGoods.find(isLive)
    const line = itself && (isLive(itself) || !isNeeded) ? itself : (live ?? ofGoods[0])
    if (!line) {
      all.push({ ...material, uuid: newLineKey(), changeType: 'add' })
      continue
    }
    const total = readNumber(material[amount]) * unitFactor(material.unitDTO, line.unitDTO)
    // The answer contains all lines, even those that no recipe has changed.
    if (isLive(line) ? total === readNumber(line[amount]) : !isNeeded) continue
    if (!isLive(line)) line.changeType = 'edit'
    take(line, total, material)
    markEdited(line)
  }
  return all
}
