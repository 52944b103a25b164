import { makerRows, memoRow } from '@/bill-common/headerRows'
import { dateRow, fixed, type Row, type RowTab } from '@/ui/rows/rows'
import { refuse } from '@/bill-common/refuse'
import { unifyReturnBill4cld, type Bill, type Header } from './family'

/** The business date. Changing it needs a right of its own; without it, a tap shows a message, even on closed bills. */
function businessDateRow(bill: Bill): Row<Header> {
  const row = dateRow<Header>({ label: '业务日期', field: 'businessDate' })
  const mayChange = () => unifyReturnBill4cld.can('changeBusDate')
  return {
    ...row,
    alwaysOn: true,
    isPlain: () => !bill.isEditable() || !mayChange(),
    tap(header) {
      if (!mayChange()) refuse('当前没有修改业务日期权限!')
      return bill.isEditable() && row.tap?.(header)
    },
  }
}

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      fixed('配送中心', ({ rdcDTO }) => rdcDTO?.name),
      fixed('退货门店', ({ shopDTO }) => shopDTO?.name),
      businessDateRow(bill),
      fixed('业务类型', ({ businessTypeDTO }) => businessTypeDTO?.name),
      fixed('业务人', ({ busUser }) => busUser?.name),
      memoRow,
    ],
  },
  { name: '更多', rows: makerRows },
]
