import { clearAfter } from '@/bill-common/actions'
import { inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import { findDepartments } from '@/bill-common/quick-issue/quickIssue'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab } from '@/ui/rows/rows'
import { store } from '@/core/state/store'
import { userUrl } from '@/server'
import type { Header, Bill } from './record'

export const findTypes = businessTypesOf({ billType: '34_1' })

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      lookupRow({
        label: '退货机构',
        field: 'shopDTO',
        title: '退货机构检索',
        // A store can return only its own goods.
        disabled: () => store.loginer.loginerOrganType === '0',
        find: (keyword, _header, paging) =>
          findEntries<Named>('shops', userUrl('/shops'), {
            ...{ ...paging, paged: true, keyword },
            ...{ m: 'getShopListForUserhouse', orgFlag: 0 },
          }),
        before: clearAfter(bill, 'shopDTO', '更换退货机构会清空品项,是否继续?'),
      }),
      lookupRow({
        label: '配送中心',
        field: 'rdcDTO',
        title: '配送中心检索',
        find: (keyword) => findEntries<Named>('shops', userUrl('/rdcs'), { keyword, selAll: 'on' }),
        before: clearAfter(bill, 'rdcDTO', '更换配送中心会清空品项,是否继续?'),
      }),
      lookupRow({
        label: '部门',
        field: 'departmentDTO',
        title: '请选择部门',
        shown: () => inEdition('ED_HAZEL'),
        refusal: ({ rdcDTO }) => !rdcDTO?.id && '请先选择配送中心!',
        find: (keyword, { rdcDTO }, paging) => findDepartments(rdcDTO?.id, keyword, paging),
      }),
      dateRow({ label: '业务日期', field: 'businessDate' }),
      lookupRow({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: findTypes,
      }),
      show('系统单号', ({ sysbillCode }) => sysbillCode),
      manualCodeRow,
    ],
  },
  { name: '更多', rows: [...makerRows, memoRow] },
]
