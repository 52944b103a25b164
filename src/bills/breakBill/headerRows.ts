import { clearAfter } from '@/bill-common/actions'
import type { Named } from '@/bill-common/family'
import { businessTypesOf, findShops } from '@/bill-common/j4/lookups'
import { approvalTurnRows } from '@/bill-common/j4/approval'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, type RowTab } from '@/ui/rows/rows'
import { isOn, type Bill, type Header } from './record'

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow<Header, Named>({
        label: '出库机构',
        field: 'shopDTO',
        title: '请选择出库机构',
        find: findShops,
        before: clearAfter(bill, 'shopDTO', '更换出库机构清空明细,是否继续?'),
        // Dishes belong to one organisation; BOM products are shared by all and stay.
        after: (header) => (header.billFood = []),
      }),
      dateRow({ label: '业务日期', field: 'businessDate' }),
      manualCodeRow,
      lookupRow<Header, Named>({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: !isOn('isBillType'),
        find: businessTypesOf({ billType: '28_1' }),
      }),
      memoRow,
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      ...approvalTurnRows(bill),
      { kind: 'switch', label: '预估报损', field: 'reckonBreak', values: ['0', '1'] },
    ],
  },
]
