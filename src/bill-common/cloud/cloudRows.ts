import { show, timeText, type Row } from '../rows/rows'
import type { CloudHeader } from './cloudBill'

// Rows that stand in most header cards of the cloud server's bills.

export const memoRow: Row<CloudHeader> = {
  kind: 'text',
  label: '整单备注',
  field: 'billMemo',
  maxlength: 50,
  placeholder: '请输入整单备注',
}

/** Who made the bill and who audited it. */
export const makerRows: Row<CloudHeader>[] = [
  show('制单人', ({ billEmp }) => billEmp),
  show('制单日期', ({ billDate }) => timeText(billDate)),
  show('审核人', ({ checkEmp }) => checkEmp),
  show('审核日期', ({ checkDate }) => timeText(checkDate)),
]
