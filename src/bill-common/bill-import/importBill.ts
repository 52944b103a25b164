import { deepCopy } from '@/core/pure/records'
import type { TickedLine } from '../line-list/useTicks'
import type { BillLine } from '../lines'
import { openPopup } from '@/ui/popups/popups'
import { round } from '../round'
import ImportPage from './ImportPage.vue'
import { tickLines, type LineChoice } from './tickLines'

/** Texts to the minute, or times in milliseconds: the user's choice is written as the range began. */
export interface ImportRange {
  begin: string | number
  end: string | number
}

/** A bill that another one can be filled from. */
export interface SourceBill {
  id: string
  sysbillCode?: string
  businessDate?: number
  detailCount?: number
  details?: TickedLine[] | null
}

export interface ImportSource<Bill extends SourceBill> {
  /** "选择导入单据" without it. */
  title?: string
  /** "入库日期" without it. */
  dateLabel?: string
  /** The range at the opening: that of the lists, without it. */
  range?(): ImportRange
  find(range: ImportRange, paging: { start: number; size: number }): Promise<Bill[]>
  /** The rows of a bill's card, the first one its heading; number, date and count of lines without it. */
  card?(bill: Bill): readonly string[]
}

const open = <Bill extends SourceBill, Taken>(
  source: ImportSource<Bill>,
  take: (bill: Bill) => Promise<Taken>,
): Promise<Taken> =>
  openPopup(ImportPage, { source: source as object as ImportSource<SourceBill> }, { take: take as never })

/** Lets the user choose a bill of a range of dates. `accept` may ask first, and leaves the list open when it fails. */
export const importBill = <Bill extends SourceBill>(
  source: ImportSource<Bill>,
  accept?: (bill: Bill) => unknown,
): Promise<Bill> =>
  open(source, async (bill) => {
    await accept?.(bill)
    return deepCopy(bill)
  })

export interface LineImport<Line> extends LineChoice<Line> {
  /** The figures that come in the decimals of amounts; a missing one is 0. */
  rounded: readonly (keyof Line)[]
}

/** Lets the user choose a bill of a range of dates, and then lines of it, which come as copies. */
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
