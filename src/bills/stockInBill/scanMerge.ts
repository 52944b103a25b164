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

/** The warehouse that holds the batch. Lines without a batch have none in common. */
function houseOfBatch(lines: readonly Line[], batchCode: string | undefined): string | undefined {
  if (!batchCode) return undefined
  const holds = (line: Line) => line.batchCode === batchCode
  const groups = groupLines(liveLines(lines), houseOf)
  return groups.find((group) => group.lines.some(holds))?.id
}

export interface QrPlace {
  locks?: LineLocks<Line>
  /** The lines that can take the goods in. */
  held: readonly Line[]
  /** All lines of the bill. */
  lines: readonly Line[]
  houseId?: string
  /** Refuses goods that no line holds; otherwise they are new. */
  missing?: string
}

/** Finds the line for what a QR code said: none for new goods, or the reason why they are refused. */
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
 * Puts what a QR code said into the line that holds the goods, and gives that line; none for new goods.
 * Another batch replaces the one of the line; otherwise the user says what becomes of the amount.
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
 * What the picker shows for a scanned bar code: the goods, or a copy of the only line that the warehouse
 * has of them. That line itself is deleted when the copy takes its place, so the copy is a new line.
 */
export function pickableLine(scanned: Line, ofHouse: readonly Line[]): Line {
  const [line, another] = liveLines(ofHouse).filter(isOfGoods(scanned))
  if (store.systemParams.sysStockInSameGoods || !line?.id || another) return scanned
  const { id: _id, changeType: _mark, ...copy } = deepCopy(line)
  const factor = unitFactor(scanned.unitDTO, line.unitDTO)
  const countValue = countValueOf(scanned.goodsDTO) * factor
  return { ...copy, uuid: newLineKey(), goodsDTO: { ...copy.goodsDTO, countValue } }
}
