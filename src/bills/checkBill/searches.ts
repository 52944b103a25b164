import { searchLines } from '@/bill-common/line-list/linePopups'
import { lineCell } from './lineRules'
import type { CheckBill, CheckLine } from './record'

/** Finds lines by text or by code. */
export const searchCheckLines = (bill: CheckBill): Promise<CheckLine[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    disabled: !bill.isEditable(),
    canDelete: !bill.header.planId,
    withoutBoxes: true,
    inRanges: true,
  })
