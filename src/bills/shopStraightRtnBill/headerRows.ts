import { clearAfter } from '@/bill-common/actions'
import { inEdition } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import type { ReturnHeader } from '@/bill-common/j4/returns/returnLine'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, show, type RowTab } from '@/ui/rows/rows'
import { $qyHttp, userUrl } from '@/server'
import type { Bill } from './record'

/** False for one customer, whose returns have no supplier. */
export const hasSupplier = () => !inEdition('ED_GINKGO')

export const headerTabs = (bill: Bill): RowTab<ReturnHeader>[] => [
  {
    name: '表头',
    rows: [
      lookupRow({
        label: '所属门店',
        field: 'shopDTO',
        title: '机构检索',
        find: (keyword, _header, paging) =>
          findEntries<Named>('shops', userUrl('/shops'), {
            ...{ ...paging, paged: true, keyword },
            ...{ m: 'getShopListForUserhouse', orgFlag: 0 },
          }),
        before: clearAfter(
          bill,
          'shopDTO',
          () => `更换所属${bill.header.id ? '门店' : '机构'}会清空品项,是否继续?`,
        ),
      }),
      lookupRow({
        label: '供货商',
        field: 'supplierDTO',
        title: '请选择供货商',
        shown: hasSupplier,
        refusal: ({ shopDTO }) => !shopDTO?.id && '请选择所属门店！',
        find: (searchText, { shopDTO }) =>
          $qyHttp
            .requestPost<{ suppliers?: Named[] }>({
              url: userUrl('/suppliers', shopDTO?.id),
              data: { paged: true, size: 50, start: 0, searchText },
              reads: true,
            })
            .then(({ suppliers = [] }) => suppliers),
        before: clearAfter(bill, 'supplierDTO', '更换供货商清空明细，是否确认修改?'),
      }),
      lookupRow({
        label: '配送中心',
        field: 'rdcDTO',
        title: '配送中心检索',
        find: (keyword) => findEntries<Named>('shops', userUrl('/rdcs'), { keyword, selAll: 'on' }),
        before: clearAfter(bill, 'rdcDTO', '更换配送中心会清空品项,是否继续?'),
      }),
      dateRow({ label: '业务日期', field: 'businessDate' }),
      lookupRow({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        clearable: true,
        find: businessTypesOf({ m: 'list4ShopStraightRtnBillEdit' }),
      }),
      show('系统单号', ({ sysbillCode }) => sysbillCode),
    ],
  },
  { name: '更多', rows: [manualCodeRow, ...makerRows, memoRow] },
]
