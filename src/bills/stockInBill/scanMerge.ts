import { newLineKey } from '@/core/pure/keys'
import { readNumber, unitFactor } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { refuseLockedAmount, type LineLocks } from '@/bill-common/line-list/lineLocks'
import { groupLines, liveLines, markEdited } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { addsUp } from '@/bill-common/scan/codes'
import { countValueOf } from '@/core/pure/countValue'
import { money } from './lineMoney'
import { houseOf, type Line } from './record'

const isOfGoods =
  ({ goodsDTO }: Line) =>
  (line: Line) =>
    line.goodsDTO?.id === goodsDTO?.id

/** Returns the id of the warehouse that has the batch; undefined for goods without a batch. */
function houseOfBatch(lines: readonly Line[], batchCode: string | undefined): string | undefined {
  if (!batchCode) return undefined
  const holds = (line: Line) => line.batchCode === batchCode
  const groups = groupLines(liveLines(lines), houseOf)
  return groups.find((group) => group.lines.some(holds))?.id
}

export interface QrPlace {
  locks?: LineLocks<Line>
  /** The lines that the goods can be added to. */
  held: readonly Line[]
  /** All lines of the bill. */
  lines: readonly Line[]
  houseId?: string
  /** The message for goods without a line. If undefined, such goods are accepted as new. */
  missing?: string
}

/** Finds the line for scanned goods, or the reason to refuse them. New goods have neither. */
export function judgeQrLine(
  scanned: Line,
  { held, lines, houseId, missing }: QrPlace,
): { line?: Line; refusal?: string } {
  const ofGoods = liveLines(held).filter(isOfGoods(scanned))
  const ofUnit = ofGoods.filter(({ unitDTO }) => unitDTO?.id === scanned.unitDTO?.id)
  const batchHouse = houseOfBatch(lines, scanned.batchCode)

  if (!ofGoods.length && missing) return { refusal: missing }
  if (ofGoods.length && !ofUnit.length) return { refusal: '不能重复添加品项！' }
  if (batchHouse !== undefined && (batchHouse !== houseId || !ofGoods.length)) {
    return { refusal: '该批次号已存在,不能扫码入库！' }
  }
  return { line: ofUnit.find(({ batchCode }) => batchCode === scanned.batchCode) ?? ofUnit[0] }
}

/**
 * Adds scanned goods to the line of the same goods, and returns that line; undefined for new goods. A different batch
 * replaces the line's batch and amount; otherwise the user chooses between adding and replacing.
 */
export async function mergeQrLine(scanned: Line, place: QrPlace): Promise<Line | undefined> {
  const { line, refusal } = judgeQrLine(scanned, place)
  if (refusal) refuse(refusal, 'fail')
  if (!line) return undefined
  refuseLockedAmount(place.locks, line)
  const isOtherBatch = Boolean(line.batchCode) && line.batchCode !== scanned.batchCode
  const held = !isOtherBatch && (await addsUp()) ? money.amountOf(line) : 0
  const amount = readNumber(scanned.busUnitInAmount) + held

  const { batchCode, productDate } = scanned
  Object.assign(line, { batchCode, productDate, autoType: 3 })
  markEdited(line)
  money.setAmount(line, Math.min(amount, store.maxAmount))
  return line
}

/**
 * Returns the goods of a scanned bar code for the picker. If the warehouse has a single line of them, returns a copy
 * of that line. The copy has no id: it is added as a new line, and the original is deleted.
 */
export function pickableLine(scanned: Line, ofHouse: readonly Line[]): Line {
  const [line, another] = liveLines(ofHouse).filter(isOfGoods(scanned))
  if (store.systemParams.sysStockInSameGoods || !line?.id || another) return scanned
  const { id: _id, changeType: _mark, ...copy } = deepCopy(line)
  const factor = unitFactor(scanned.unitDTO, line.unitDTO)
  const countValue = countValueOf(scanned.goodsDTO) * factor
  return { ...copy, uuid: newLineKey(), goodsDTO: { ...copy.goodsDTO, countValue } }
}
