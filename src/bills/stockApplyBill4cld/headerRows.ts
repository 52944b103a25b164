import { businessManRow, centreOfBill, datesWithArrival } from '@/bill-common/cloud/inBoundHeader'
import { refuseRemoval } from '@/bill-common/line-list/lineLocks'
import { liveLines } from '@/bill-common/lines'
import { makerRows, memoRow } from '@/bill-common/headerRows'
import { fixed, type RowTab } from '@/ui/rows/rows'
import { INTERVAL, type Bill, type Header } from './family'
import { lineLocks } from './lineRules'

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      centreOfBill(bill, { check: () => refuseRemoval(lineLocks, liveLines(bill.lines)) }),
      ...datesWithArrival(INTERVAL),
      fixed('业务类型', ({ businessTypeDTO }) => businessTypeDTO?.name),
      businessManRow(bill.id ? 'stockApplyBill4cld' : 'stockInBill4cld'),
      memoRow,
    ],
  },
  { name: '更多', rows: makerRows },
]
