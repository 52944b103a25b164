import { forgetExact, readExact, writeExact } from '@/core/pure/exact'
import { dropNoise, readNumber, unitFactor } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { Stopped, showAlert } from '@/ui/messages'
import { houseOf } from '@/bill-common/j4/receipts/receipt'
import { editHouses } from '@/bill-common/line-list/linePopups'
import { refuseLockedAmount } from '@/bill-common/line-list/lineLocks'
import { liveLines, markEdited, type House } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { round } from '@/bill-common/round'
import type { CameraAmount, CameraScan } from '@/bill-common/scan/camera'
import { findByBarCode } from '@/bill-common/scan/codes'
import { wasCounted } from '@/bill-common/scan/count'
import { countGoods } from '@/bill-common/scan/countGoods'
import { scanIntoHouse } from '@/bill-common/scan/scanIntoHouse'
import { money } from './lineMoney'
import { followCount, lineCell, scanLocks } from './lineRules'
import { changeUnit, updateTotals } from './merging'
import type { Bill, Line } from './record'
import type { ReceivingMode } from './useReceivingMode'

// Scanners can't receive more than the centre has shipped, in total over all lines of the goods.

function refuseInDialog(message: string): never {
  void showAlert({ message })
  throw new Stopped()
}

const TOO_MUCH = '收货数量不可大于出库数量!'

const isUnlocked = (line: Line) => !scanLocks.amount?.(line)

/** Converts an amount of a line into the unit of the scanned goods. */
const inUnitOf = (scanned: Line, line: Line, amount: unknown) =>
  readNumber(amount) * unitFactor(line.unitDTO, scanned.unitDTO)

const total = (lines: readonly Line[], amountOf: (line: Line) => number) =>
  dropNoise(lines.reduce((sum, line) => sum + amountOf(line), 0))

/** Counts a scanned unit on the chosen line, and the excess on others. Returns the line that was counted last. */
export function countOver(ofGoods: readonly Line[], scanned: Line, chosen?: Line): Line | undefined {
  const [first] = ofGoods
  const open = ofGoods.filter(isUnlocked)
  if (first && !open.length) refuseLockedAmount(scanLocks, first)
  const shipped = total(open, (line) => inUnitOf(scanned, line, line.rawAmount))
  const counted = total(open, (line) => inUnitOf(scanned, line, readExact(line, 'scanAmount')))
  if (round(counted + 1) > round(shipped)) refuseInDialog(TOO_MUCH)

  let rest = 1
  let taker = chosen
  for (const line of [...open.filter((one) => one === chosen), ...open.filter((one) => one !== chosen)]) {
    const count = readExact(line, 'scanAmount')
    const factor = unitFactor(scanned.unitDTO, line.unitDTO)
    const taken = Math.min(rest * factor, readNumber(line.rawAmount) - count)
    if (rest === 0 || taken <= 0) continue
    writeExact(line, 'scanAmount', dropNoise(count + taken), round)
    rest = dropNoise(rest - taken / factor)
    taker = line
    markEdited(line)
    followCount(line)
  }
  return taker
}

/** Counts received goods with the handheld's scanner. */
export const countReceived = (bill: Bill, mode: ReceivingMode): Promise<Line[]> =>
  countGoods(mode.lines(), {
    amount: 'busUnitInAmount',
    houseOf,
    cell: lineCell(bill, mode, { scans: true }),
    find: (code) => findByBarCode<Line>(code).then((found) => found ?? refuse('当前仓库无此品项!')),
    add: () => refuse('无此品项!'),
    follow: followCount,
    setAmount: money.setAmount,
    // Lines arrive with the shipped amount filled in. A count starts at 0 there, unless the amount was scanned.
    countsOn: (line) => wasCounted(line) || round(line.busUnitInAmount) !== round(line.rawAmount),
    keepsChoice: true,
    tapGivesUp: true,
    spread: countOver,
  })

const inHouse = (lines: readonly Line[], house: House, { goodsDTO }: Line) =>
  liveLines(lines).filter((line) => houseOf(line)?.id === house.id && line.goodsDTO?.id === goodsDTO?.id)

/**
 * Files goods read by the camera: adds to the lines' amounts or replaces them. Fills one line after another up to the
 * shipped amount, and converts them to the scanned unit.
 */
export function receiveOver(
  ofGoods: readonly Line[],
  scanned: Line,
  { amount, replaces }: CameraAmount,
): void {
  const open = ofGoods.filter(isUnlocked)
  const held = total(open, (line) => inUnitOf(scanned, line, money.amountOf(line)))
  const shipped = total(open, (line) => inUnitOf(scanned, line, line.rawAmount))
  if (round(amount + (replaces ? 0 : held)) > round(shipped)) refuseInDialog(TOO_MUCH)

  const lines = deepCopy(open)
  let rest = amount
  for (const line of lines) {
    if (!replaces && rest === 0) break
    if (replaces) money.setAmount(line, 0)
    // Throws if the amount of a line would round to 0 in that unit; no line is changed then.
    if (scanned.unitDTO && scanned.unitDTO.id !== line.unitDTO?.id) changeUnit(line, scanned.unitDTO)
    const before = money.amountOf(line)
    const taken = Math.max(0, Math.min(rest, readNumber(line.rawAmount) - before))
    rest = dropNoise(rest - taken)
    forgetExact(line, 'busUnitInAmount')
    money.setAmount(line, dropNoise(before + taken))
    updateTotals(line)
    markEdited(line)
  }
  open.forEach((line, place) => Object.assign(line, lines[place]))
}

const camera: CameraScan<Line> = {
  locks: scanLocks,
  amountLabel: '门店入库数：',
  find: (code) => findByBarCode<Line>(code),
  lineToJoin(lines, house, scanned) {
    const ofGoods = inHouse(lines, house, scanned)
    return ofGoods.find(isUnlocked) ?? ofGoods[0] ?? refuseInDialog('在本仓库不存在该品项')
  },
  facts(lines, house, scanned) {
    const ofGoods = inHouse(lines, house, scanned)
    const sum = (amountOf: (line: Line) => unknown) =>
      round(total(ofGoods, (line) => inUnitOf(scanned, line, amountOf(line))))
    const [received, shipped] = [sum(money.amountOf), sum(({ rawAmount }) => rawAmount)]
    return {
      '订货数量：': sum(({ outOrderAmount }) => outOrderAmount),
      '累计入库数：': received,
      '中心出库数：': shipped,
      '差异数量：': round(shipped - received),
    }
  },
  join: (lines, house, scanned, amount) => receiveOver(inHouse(lines, house, scanned), scanned, amount),
}

/** Receives goods with the phone's camera, warehouse by warehouse. */
export async function receiveByCamera(bill: Bill, mode: ReceivingMode): Promise<Line[]> {
  const { lines } = await editHouses(mode.lines(), {
    title: '编辑入库单明细',
    houseOf,
    cell: lineCell(bill, mode),
    fill: (house, held) => scanIntoHouse(house, held, camera),
  })
  return lines
}
