import { ref } from 'vue'
import { searchLines, type LineSearchOptions, type ScanPlace } from '@/bill-common/line-list/linePopups'
import { refuseLockedAmount } from '@/bill-common/line-list/lineLocks'
import { liveLines, markEdited, type BillLine } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { findByBarCode, isQrCode } from '@/bill-common/scan/codes'
import { $qyToast } from '@/ui/messages'
import { lineCell } from './lineRules'
import { findByQrCode } from './lookups'
import type { CheckBill, CheckLine } from './record'
import { addScanned, fileBatch, ofGoods } from './scanning'

/** What all searches of the bill's lines have in common. */
const usual = (bill: CheckBill) =>
  ({
    disabled: !bill.isEditable(),
    canDelete: !bill.header.planId,
    withoutBoxes: true,
    inRanges: true,
    listens: true,
  }) satisfies Partial<LineSearchOptions<CheckLine>>

interface Scanned extends BillLine {
  batchCode?: string | null
}

/** The goods of a bar code, with the lines that the bill has of them. */
async function findHeld(code: string, lines: readonly CheckLine[]) {
  const scanned = (await findByBarCode<Scanned>(code)) ?? refuse('当前仓库无此品项!')
  const held = ofGoods(liveLines(lines), scanned)
  const [line = refuse('无此品项!')] = held
  return { scanned, held, line }
}

async function showGoods(code: string, { lines, showOnly }: ScanPlace<CheckLine>): Promise<void> {
  const { scanned, held, line } = await findHeld(code, lines)
  markEdited(line)
  const { batchCode } = scanned
  showOnly(batchCode ? held.filter((one) => one.batchCode === batchCode) : held)
}

/** Finds lines by text or by code. Codes of batches also add lines to a bill that has a line for each. */
export const searchCheckLines = (bill: CheckBill): Promise<CheckLine[]> =>
  searchLines(bill.lines, {
    ...usual(bill),
    cell: lineCell(bill),
    async scan(code, place) {
      const { header } = bill
      if (!isQrCode(code)) return showGoods(code, place)
      if (header.hasSumBatch) return
      const scanned = await findByQrCode(code, header, { planId: header.planId })
      if (!scanned?.goodsDTO) refuse('当前仓库无此品项!')
      const { line, message } = fileBatch(place.lines, scanned, header)
      place.showOnly(line)
      if (message) void $qyToast.success(message)
    },
  })

/** Each code that the handheld reads counts one unit more of its goods. */
export function countByScanner(bill: CheckBill): Promise<CheckLine[]> {
  const keyword = ref('')
  const scannedId = ref<string>()
  const cell = lineCell(bill, {
    isFree: true,
    isActive: ({ goodsDTO }) => keyword.value !== '' && goodsDTO?.id === scannedId.value,
  })
  return searchLines(bill.lines, {
    ...usual(bill),
    title: '红外扫码品项',
    asksOnBack: true,
    cell,
    keyword,
    async scan(code, { lines, search }) {
      const { scanned, line } = await findHeld(code, lines)
      search(scanned.goodsDTO?.name ?? '')
      scannedId.value = scanned.goodsDTO?.id
      refuseLockedAmount(cell.locks, line)
      addScanned(line, scanned.unitDTO, bill.header)
    },
  })
}
