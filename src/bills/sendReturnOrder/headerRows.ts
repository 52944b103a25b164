import { clearAfter } from '@/bill-common/actions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import { sendState } from '@/bill-common/j4/returns/returnLine'
import { refuse } from '@/bill-common/refuse'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab } from '@/ui/rows/rows'
import { store } from '@/core/state/store'
import { userUrl } from '@/server'
import type { Header, Bill } from './record'

export const findTypes = businessTypesOf({ m: 'list4ShopDirectRtnBill' })

export const headerTabs = (bill: Bill, isPrepared: boolean): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow({
        label: '退货机构',
        field: 'shopDTO',
        title: '退货机构检索',
        disabled: ({ id }) => Boolean(id) || isPrepared || store.loginer.loginerOrganType === '0',
        find: (keyword, _header, paging) =>
          findEntries<Named>('shops', userUrl('/organs'), { ...paging, paged: true, keyword }),
        before: clearAfter(bill, 'shopDTO', '更换退货机构会清空品项,是否继续?'),
      }),
      lookupRow({
        label: '供货商',
        field: 'supplierDTO',
        title: '供货商检索',
        refusal: ({ shopDTO }) => !shopDTO?.id && refuse('请选择退货机构！'),
        find: (keyword, { shopDTO }) =>
          findEntries<Named>('suppliers', userUrl('/suppliers', shopDTO?.id), { keyword }),
        before: clearAfter(bill, 'supplierDTO', '更换供货商会清空品项,是否继续?'),
      }),
      show('发单状态', sendState),
      lookupRow({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: findTypes,
      }),
      show('系统单号', ({ sysbillCode }) => sysbillCode),
      dateRow({ label: '业务日期', field: 'businessDate' }),
    ],
  },
  { name: '更多', rows: [...makerRows, manualCodeRow, memoRow] },
]
