import { areDatesDays } from './editions'
import { dayText, show, timeText, type Row } from '@/ui/rows/rows'

// Rows that stand in most header cards.

/** A time of the server, for bills that some customers date by the day. */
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

/** Who made the bill and who audited it, for bills that write times in another way. */
export const makerRowsWith = (text: (time: unknown) => string): Row<MadeBill>[] => [
  show('制单人', ({ billEmp }) => billEmp),
  show('制单日期', ({ billDate }) => text(billDate)),
  show('审核人', ({ checkEmp }) => checkEmp),
  show('审核日期', ({ checkDate }) => text(checkDate)),
]

/** Who made the bill and who audited it. */
export const makerRows = makerRowsWith(timeText)
