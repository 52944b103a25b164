import { areDatesDays } from './editions'
import { dayText, show, timeText, type Row } from '@/ui/rows/rows'

// Rows of most header cards.

/** Formats a time of the server, without the hour for customers who date bills by the day. */
export const dayOrTimeText = (time: unknown): string => (areDatesDays() ? dayText(time) : timeText(time))

export const memoRow: Row<{ billMemo?: string }> = {
  kind: 'text',
  label: '整单备注',
  field: 'billMemo',
  maxlength: 50,
  placeholder: '请输入整单备注',
}

export const manualCodeRow: Row<{ manualCode?: string }> = {
  kind: 'text',
  label: '手工单号',
  field: 'manualCode',
  maxlength: 50,
  placeholder: '请输入手工单号',
}

interface MadeBill {
  billEmp?: string
  billDate?: number
  checkEmp?: string
  checkDate?: number
}

/** Rows with the makers and auditors of the bill, and the times, formatted by `text`. */
export const makerRowsWith = (text: (time: unknown) => string): Row<MadeBill>[] => [
  show('制单人', ({ billEmp }) => billEmp),
  show('制单日期', ({ billDate }) => text(billDate)),
  show('审核人', ({ checkEmp }) => checkEmp),
  show('审核日期', ({ checkDate }) => text(checkDate)),
]

export const makerRows = makerRowsWith(timeText)
