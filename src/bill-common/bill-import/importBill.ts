import { deepCopy } from '@/core/pure/records'
import type { TickedLine } from '../line-list/useTicks'
import type { BillLine } from '../lines'
import { openPopup } from '@/ui/popups/popups'
import { round } from '../round'
import ImportPage from './ImportPage.vue'
import { tickLines, type LineChoice } from './tickLines'

/** Texts to the minute, or times in milliseconds. The user's choice keeps the type of the first range. */
export interface ImportRange {
  begin: string | number
  end: string | number
}

/** A bill from which another one can be filled. */
export interface SourceBill {
  id: string
  sysbillCode?: string
  businessDate?: number
  detailCount?: number
  details?: TickedLine[] | null
}

export interface ImportSource<Bill extends SourceBill> {
  /** "选择导入单据" by default. */
  title?: string
  /** "入库日期" by default. */
  dateLabel?: string
  /** The date range at first; by default that of the lists. */
  range?(): ImportRange
  find(range: ImportRange, paging: { start: number; size: number }): Promise<Bill[]>
  /** Returns the rows of a bill's card, with the heading first; by default number, date and count of lines. */
  card?(bill: Bill): readonly string[]
}

const open = <Bill extends SourceBill, Taken>(
  source: ImportSource<Bill>,
  take: (bill: Bill) => Promise<Taken>,
): Promise<Taken> =>
  openPopup(ImportPage, { source: source as object as ImportSource<SourceBill> }, { take: take as never })

/** Lets the user choose a bill from a range of dates. `accept` may ask first; when it fails, the list stays open. */
export const importBill = <Bill extends SourceBill>(
  source: ImportSource<Bill>,
  accept?: (bill: Bill) => unknown,
): Promise<Bill> =>
  open(source, async (bill) => {
    await accept?.(bill)
    return deepCopy(bill)
  })

export interface LineImport<Line> extends LineChoice<Line> {
  /** The fields that are rounded to the decimals of amounts; missing ones become 0. */
  rounded: readonly (keyof Line)[]
}

/** Lets the user choose a bill from a range of dates, then lines of it. Returns copies of these. */
export const importLines = <Bill extends SourceBill & { details?: Line[] | null }, Line extends BillLine>(
  source: ImportSource<Bill>,
  { rounded, ...choice }: LineImport<Line>,
): Promise<Line[]> =>
  open(source, ({ details }) => {
    const lines = details ?? []
    for (const line of lines) {
      for (const figure of rounded) Object.assign(line, { [figure]: round(line[figure]) })
    }
    return tickLines(lines, choice)
  })
