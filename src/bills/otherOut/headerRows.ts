import { clearAfter } from '@/bill-common/actions'
import type { Named } from '@/bill-common/family'
import { businessTypesOf, findShops } from '@/bill-common/j4/lookups'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab } from '@/ui/rows/rows'
import { shopLabel, type Bill, type Header } from './record'

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow<Header, Named>({
        label: shopLabel(),
        field: 'shopDTO',
        title: `请选择${shopLabel()}`,
        find: findShops,
        before: clearAfter(bill, 'shopDTO', `更换${shopLabel()}清空明细,是否继续?`),
      }),
      dateRow({ label: '业务日期', field: 'businessDate' }),
      manualCodeRow,
      show('生成方式', ({ autoType }) => (autoType === 1 ? '手动生成' : '')),
      lookupRow<Header, Named>({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: businessTypesOf({ billType: '30_1' }),
      }),
      { kind: 'switch', label: '是否冲减出库', field: 'offsetFlag' },
    ],
  },
  { name: '更多', rows: [...makerRows, memoRow] },
]
