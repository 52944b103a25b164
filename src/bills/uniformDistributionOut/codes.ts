import { assistToRow } from '@/bill-common/j4/figures/assistAmount'
import { pickScanned, type PickRules } from '@/bill-common/j4/lines/pickScanned'
import { weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { refuseLockedAmount } from '@/bill-common/line-list/lineLocks'
import type { Search } from '@/bill-common/line-list/search'
import { groupLines, liveLines, markEdited, type HousePair } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { askCode } from '@/bill-common/scan/askCode'
import { findByBarCode, isQrCode, joinCode, lineForCode, readCode } from '@/bill-common/scan/codes'
import { countValueOf } from '@/core/pure/countValue'
import { divide, readNumber, unitFactor } from '@/core/pure/numbers'
import { $qyToast } from '@/ui/messages'
import { money } from './lineMoney'
import { amount } from './lineRules'
import { allows, houseOf, type Bill, type Line } from './record'

// A bar code stands for an amount of goods, which becomes the amount of their line. A QR code stands for a delivery,
// which is added to a line of the same batch or replaces its amount.

/** Reads the line for a QR code, on its way between two warehouses. */
const readQrCode = ({ header }: Bill, { out, into }: HousePair, code: string) =>
  readCode<Line>(code, {
    shopId: header.inShopDTO?.id,
    query: { billType: 32, houseId: into.id, outHouseId: out.id },
    lossShopId: header.rdcDTO?.id,
    missing: '当前无此品项!',
  })

const qrRules: PickRules<Line> = {
  amount,
  locks: weighedLocks,
  anyBatchIfEmpty: true,
  /** The code gives the cost of its whole amount. The line's cost price is calculated from that. */
  follow(line: Line, { outMoney, busUnitOutAmount }: Line) {
    const cost = divide(readNumber(outMoney), readNumber(busUnitOutAmount))
    if (outMoney != null && cost !== undefined) line.costPrice = money.round(cost)
    money.changeAmount(line)
  },
}

/** Sets the amount of a line from a bar code. With `takesUnit`, the line also changes to the code's unit. */
function setScanned(line: Line, { goodsDTO, unitDTO }: Line, takesUnit = false): void {
  refuseLockedAmount(weighedLocks, line)
  if (takesUnit && unitDTO && unitDTO.id !== line.unitDTO?.id) money.convert(line, unitDTO)
  money.setAmount(line, countValueOf(goodsDTO) * unitFactor(unitDTO, line.unitDTO))
  markEdited(line)
}

const linesOf = (lines: readonly Line[], { goodsDTO }: Line) =>
  liveLines(lines).filter((line) => line.goodsDTO?.id === goodsDTO?.id)

interface PickedCode {
  bill: Bill
  pair: HousePair
  /** Finds the goods of a bar code among those that can be picked. */
  find(code: string): Promise<Line | undefined>
}

/** Handles codes in the goods picker. Goods that aren't picked yet are added. */
export const scanIntoPicker =
  ({ bill, pair, find }: PickedCode) =>
  async (code: string, picked: Line[]): Promise<Line> => {
    if (isQrCode(code)) return pickScanned(picked, await readQrCode(bill, pair, code), qrRules)

    const offered = (await askCode(() => find(code))) ?? refuse('当前仓库无此品项!')
    const scanned = assistToRow(offered)
    const [line = scanned, another] = linesOf(picked, scanned)
    const isSingle = Boolean(line.id) && !another
    setScanned(line, scanned, !isSingle)
    return line
  }

/** Handles codes in the line search, which never adds goods. */
export const scanIntoSearch =
  (bill: Bill) =>
  async (code: string, { house, lines, showOnly }: Search<Line>): Promise<void> => {
    if (!isQrCode(code)) {
      const scanned = (await findByBarCode<Line>(code)) ?? refuse('当前仓库无此品项!')
      const [line] = linesOf(
        groupLines(lines, houseOf).flatMap((group) => group.lines),
        scanned,
      )
      showOnly(line ?? null)
      return setScanned(line ?? refuse('无此品项!'), scanned)
    }

    const ofHouse = lines.filter((line) => houseOf(line).id === house.id)
    const scanned = await readQrCode(bill, house as HousePair, code)
    const rules: typeof qrRules = { ...qrRules, missing: '当前仓库无此品项！' }
    if (allows(bill.header, 'scannedAmounts')) return void (await joinCode(ofHouse, scanned, rules))

    const line = lineForCode(ofHouse, scanned, rules)
    if (!line) return
    line.batchCode = scanned.batchCode
    markEdited(line)
    void $qyToast.top('扫码成功！')
  }
