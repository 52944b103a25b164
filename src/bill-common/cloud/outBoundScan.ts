import { newLineKey } from '@/core/pure/keys'
import { readNumber } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { liveLines } from '../lines'
import { chooseOne } from '@/ui/popups/choices'
import { round } from '../round'
import { addsUp } from '../scan/codes'
import type { OutBoundLine } from './outBoundLine'

/** How a scan changes the line of its goods. "append" leaves that line alone and adds another one. */
export type ScanWay = 'add' | 'replace' | 'append'

export const isSameGoods = (one: OutBoundLine, other: OutBoundLine): boolean =>
  one.goodsDTO?.id === other.goodsDTO?.id

/** Returns the line in the unit of the scanned goods: the one of their batch, or else the first. */
export function lineOfScan<Line extends OutBoundLine>(
  lines: readonly Line[],
  scanned: OutBoundLine,
): Line | undefined {
  const ofUnit = liveLines(lines).filter(
    (line) => isSameGoods(line, scanned) && line.unitDTO?.id === scanned.unitDTO?.id,
  )
  return ofUnit.find(({ batchCode }) => (batchCode ?? '') === (scanned.batchCode ?? '')) ?? ofUnit[0]
}

export const isOtherBatch = ({ batchCode }: OutBoundLine, scanned: OutBoundLine): boolean =>
  Boolean(batchCode) && batchCode !== scanned.batchCode

/** Lets the user choose how a scan changes a line, unless `rule` decides. */
export async function chooseScanWay(
  line: OutBoundLine,
  scanned: OutBoundLine,
  rule?: unknown,
): Promise<ScanWay> {
  const isOther = isOtherBatch(line, scanned)
  if (isOther && String(rule) !== '2') {
    const { id } = await chooseOne<{ id: ScanWay; name: string }>([
      { id: 'replace', name: '覆盖数量' },
      { id: 'append', name: '追加' },
    ])
    return id
  }
  // Without a scanned amount there is nothing to add up.
  return scanned.adviseAmount != null && (await addsUp(rule)) ? 'add' : 'replace'
}

/** Takes over batch and amount of scanned goods. If the server sends no amount, the line keeps its own. */
export function takeScanned(
  line: OutBoundLine,
  { adviseAmount, batchCode }: OutBoundLine,
  adds = false,
): void {
  line.batchCode = batchCode
  if (adviseAmount == null) return
  const held = adds ? readNumber(line.busUnitOutAmount) : 0
  line.busUnitOutAmount = Math.min(round(readNumber(adviseAmount) + held), store.maxAmount)
  if (line.assistUnitFlag) line.outAssistAmount = line.busUnitOutAmount
}

/** Returns a new line for another batch of the same goods. */
export const twinOf = <Line extends OutBoundLine>(line: Line): Line => ({
  ...deepCopy(line),
  id: undefined,
  uuid: newLineKey(),
  changeType: 'add',
  busUnitOutAmount: 0,
})
