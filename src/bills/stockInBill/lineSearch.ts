import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { searchLines, type ScanPlace } from '@/bill-common/line-list/linePopups'
import { markEdited } from '@/bill-common/lines'
import { openPopup } from '@/bill-common/popups/popups'
import { refuse } from '@/bill-common/refuse'
import { takeBarCode } from '@/bill-common/scan/barCodes'
import { findByBarCode, isQrCode } from '@/bill-common/scan/codes'
import BatchDate from './BatchDate.vue'
import { lineCell, lineLocks } from './lineCell'
import { money } from './lineMoney'
import { can, houseOf, isEditorLocked, isFromHecaitong, type StockInBill, type StockInLine } from './record'
import { readQrCode } from './requests'
import { mergeQrLine } from './scanMerge'

async function setProductDate(lines: StockInLine[]): Promise<void> {
  const date = await openPopup(BatchDate, {}, { shape: 'box' })
  for (const line of lines) {
    line.productDate = date.getTime()
    markEdited(line)
  }
}

async function takeQrCode(
  scanned: StockInLine,
  { house, lines }: ScanPlace<StockInLine>,
  locks: LineLocks<StockInLine>,
): Promise<void> {
  await mergeQrLine(scanned, {
    held: lines.filter(({ inHouseDTO }) => inHouseDTO?.id === house.id),
    lines,
    locks,
    houseId: house.id,
    missing: '当前仓库无此品项！',
  })
}

const scanFor = (bill: StockInBill) => {
  const { id, shopDTO, supplierDTO } = bill.header
  const locks = lineLocks(bill)
  return async (code: string, place: ScanPlace<StockInLine>): Promise<void> => {
    const isQr = isQrCode(code)
    const scanned = isQr
      ? await readQrCode(
          code,
          { shopId: shopDTO?.id, houseId: place.house.id, supplierId: supplierDTO?.id },
          id,
        )
      : await findByBarCode<StockInLine>(code)
    if (!scanned) refuse('当前仓库无此品项!')
    if (isQr) return takeQrCode(scanned, place, locks)
    takeBarCode(scanned, place, {
      houseOf,
      locks,
      // The amount of a gift stays.
      setAmount: (line, amount) => line.giftFlag || money.setAmount(line, amount),
    })
  }
}

/** Finds lines of the bill to edit, delete or date them, and takes codes for one warehouse after another. */
export function searchStockInLines(bill: StockInBill): Promise<StockInLine[]> {
  const { header } = bill
  const isLocked = isEditorLocked(header)

  return searchLines(bill.lines, {
    cell: lineCell(bill, { isReadOnly: () => isLocked }),
    houseOf,
    disabled: isLocked,
    canDelete: can('delDetail'),
    canDeleteTicked: can('delDetail') && !isFromHecaitong(header),
    tickActions: can('batchSetProducedate') ? [{ text: '批量设置', run: setProductDate }] : [],
    scan: scanFor(bill),
    scansOn: true,
    keepsText: true,
    scanLabel: '入库仓库：',
  })
}
