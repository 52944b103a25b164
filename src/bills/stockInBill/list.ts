import { store } from '@/core/state/store'
import {
  approvalRows,
  auditTab,
  businessPeriod,
  entryRow,
  goodsRow,
  houseRow,
  j4List,
  numberRow,
  recheckTab,
  shopRow,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { choiceRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { inEdition } from '@/bill-common/editions'
import { findEntries } from '@/bill-common/findEntries'
import { findPurchasers } from '@/bill-common/j4/lookups'
import type { Choice } from '@/ui/popups/choices'
import type { Row } from '@/ui/rows/rows'
import { userUrl } from '@/server'
import { batchActions } from './batch'
import { stockInBill } from './family'
import { autoTypes, dateLabel, issueStates, type Header, type Line } from './record'

/** A bill as the list shows it: the header with totals of its lines. */
export interface Listed extends Header {
  id: string
  checked?: boolean
  money?: number
  taxMoney?: number
  detailCount?: number
  sumAmount?: number
  houseName?: string
  /** True if the delivery differs from the order. */
  difference?: boolean
}

/** Returns the values of `autoType` to filter by. Some exist only in one customer's edition. */
function offeredAutoTypes(): Choice[] {
  const codes = [
    0,
    1,
    6,
    7,
    10,
    ...(inEdition('ED_NUTMEG') ? [21] : []),
    ...(inEdition('ED_DAPHNE') ? [22] : []),
    25,
  ]
  return codes.map((code) => ({ id: String(code), name: autoTypes[code] }))
}

const isIssueShown = () => Boolean(store.systemParams.sysStockInShowReceiveState)

/** These lookups load only the first page. Further entries must be searched for. */
const firstPage = { start: 0, size: 50 }

const rows: Row<J4Form>[] = [
  entryRow('供货商', 'supplierId', '供货商检索', {
    find: (keyword, _form, paging) => findEntries('suppliers', userUrl('/suppliers'), { ...paging, keyword }),
  }),
  shopRow('入库机构', 'shopId', '机构检索'),
  houseRow('仓库', 'houseId', { shop: 'shopId', refusal: '请选择入库机构！', more: firstPage }),
  goodsRow,
  ...approvalRows(stockInBill),
  choiceRow<J4Form>({
    label: '单据类型状态',
    field: 'selBillType',
    title: '单据类型状态',
    choices: () => [
      { id: '0', name: '未关联' },
      { id: '1', name: '已关联' },
    ],
  }),
  entryRow('单据类型', 'businessType', '单据类型检索', {
    clearable: true,
    find: (keyword) =>
      findEntries('businessTypes', userUrl('/businessTypes'), {
        ...firstPage,
        m: 'list4ShopStockInBillQuery',
        keyword,
      }),
  }),
  choiceRow<J4Form>({
    label: '领用状态',
    field: 'receiveState',
    title: '领用状态检索',
    shown: isIssueShown,
    searches: true,
    choices: () => issueStates.map((name, code) => ({ id: String(code), name })),
  }),
  choiceRow<J4Form>({
    label: '生成方式',
    field: 'autoType',
    title: '生成方式检索',
    choices: offeredAutoTypes,
  }),
  choiceRow<J4Form>({
    label: '超时入库',
    field: 'overTime',
    title: '超时入库',
    choices: () => [
      { id: '0', name: '否' },
      { id: '1', name: '是' },
    ],
  }),
  entryRow('采购人', 'stockEmpId', '采购人检索', {
    clearable: true,
    find: (keyword) => findPurchasers(keyword),
  }),
  numberRow,
]

export function listDefinition(): BillListDefinition<Listed, J4Form> {
  const list = j4List<Header, Line, Listed>(stockInBill, {
    tabs: [auditTab, recheckTab],
    periods: [
      businessPeriod(dateLabel()),
      { label: '到货日期', begin: 'arriveDateStart', end: 'arriveDateEnd' },
    ],
    rows,
    always: { progress: null },
    keeps: ['arriveDateStart', 'arriveDateEnd', 'selBillType'],
    passing: ['stockEmpId'],
    afterBack: 'confirmed',
  })
  return {
    ...list,
    batch: batchActions,
    // Audited receipts can be ticked as well, for the evaluation of suppliers.
    isAudited: undefined,
  }
}
