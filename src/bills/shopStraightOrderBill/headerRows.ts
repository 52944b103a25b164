import { clearAfter } from '@/bill-common/actions'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { supplementRow } from '@/bill-common/j4/receipts/receiptRows'
import { urgentRow } from '@/bill-common/j4/orders/urgentRow'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { refuse } from '@/bill-common/refuse'
import { makerRows, manualCodeRow, memoRow } from '@/bill-common/headerRows'
import { dateRow, lookupRow, type RowTab } from '@/ui/rows/rows'
import { $qySysAuth } from '@/core/state/auth'
import { userUrl } from '@/server'
import { isMade, type Bill, type Header } from './record'

/** Returns a lookup for the user's organisation. `more` tells the server which entries are wanted. */
const finder =
  (key: string, path: string, more: object) =>
  (keyword: string | null, _record: unknown, paging: LookupPaging): Promise<Named[]> =>
    findEntries(key, userUrl(path), { ...paging, ...more, keyword })

export const findCentres = (more: object) => finder('shops', '/rdcs', more)

export const findStores = (orgFlag: 0 | 1) => finder('shops', '/shop', { m: 'getShopListByHouse', orgFlag })

export const findSuppliers = (more?: object) =>
  finder('suppliers', '/suppliers', { m: 'getListByKeywordOfselAll', paged: true, ...more })

export const findTypes = finder('businessTypes', '/businessTypes', { paged: true, billType: '14_1' })

export const headerTabs = (bill: Bill): RowTab<Header>[] => [
  {
    name: '表头',
    rows: [
      dateRow({ label: '业务日期', field: 'businessDate', isFixed: isMade }),
      lookupRow<Header, Named>({
        label: '配送中心',
        field: 'rdcDTO',
        title: '配送中心检索',
        disabled: isMade,
        find: findCentres({ orgFlag: 1 }),
        before: clearAfter(bill, 'rdcDTO', '修改配送中心将清空发货仓库、门店和单据明细，是否继续?'),
        after: (header) => (header.shopDTO = {}),
      }),
      lookupRow<Header, Named>({
        label: '门店',
        field: 'shopDTO',
        title: '门店检索',
        disabled: isMade,
        refusal: ({ rdcDTO }) => !rdcDTO?.id && refuse('请先选择配送中心!'),
        find: findStores(1),
        before: clearAfter(bill, 'shopDTO', '更换门店会清空品项,是否继续?'),
      }),
      lookupRow<Header, Named>({
        label: '供货商',
        field: 'supplierDTO',
        title: '供货商检索',
        disabled: isMade,
        refusal: ({ shopDTO }) => !shopDTO?.id && refuse('请先选择门店!'),
        find: findSuppliers(),
        before: clearAfter(bill, 'supplierDTO', '修改供货商将清空发货仓库和单据明细，是否继续?'),
      }),
      dateRow({ label: '到货日期', field: 'arriveDate', shown: (header) => !isMade(header) }),
      manualCodeRow,
      urgentRow<Header>({ bill, field: 'expressFlag', disabled: isMade }),
    ],
  },
  {
    name: '更多',
    rows: [
      ...makerRows,
      lookupRow<Header, Named>({
        label: '单据类型',
        field: 'businessTypeDTO',
        title: '单据类型检索',
        shown: () => $qySysAuth('distributionOutBill.seeBillType'),
        disabled: isMade,
        clearable: true,
        find: findTypes,
      }),
      supplementRow,
      memoRow,
    ],
  },
]
