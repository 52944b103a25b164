import type { BillFunction } from '@/core/pure/permissionTables'
import {
  businessManRow,
  centreOfBill,
  datesWithArrival,
  supplierOfBill,
} from '@/bill-common/cloud/inBoundHeader'
import { makerRows, memoRow } from '@/bill-common/headerRows'
import { fixed, show, timeText, type RowTab } from '@/ui/rows/rows'
import { stockOrderBill4cld, INTERVAL, type Bill, type Header } from './family'

export function headerTabs(bill: Bill): RowTab<Header>[] {
  /** Returns whether a field is fixed. On a new order everyone may choose it; later that needs a right. */
  const isFixed = (right: BillFunction<'stockOrderBill4cld'>) => () =>
    Boolean(bill.id) && !stockOrderBill4cld.can(right)

  return [
    {
      name: '表头',
      rows: [
        centreOfBill(bill, { disabled: isFixed('changeOrgan') }),
        supplierOfBill(bill, isFixed('modifySupplier')),
        ...datesWithArrival(INTERVAL, isFixed('changeArrivalDate')),
        fixed('业务类型', ({ businessTypeDTO }) => businessTypeDTO?.name),
        businessManRow('stockOrderBill4cld'),
        memoRow,
      ],
    },
    {
      name: '更多',
      rows: [
        ...makerRows.slice(0, 2),
        show('提交人', ({ submitEmp }) => submitEmp),
        show('提交日期', ({ submitDate }) => timeText(submitDate)),
        ...makerRows.slice(2),
      ],
    },
  ]
}
