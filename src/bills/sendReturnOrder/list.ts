import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import {
  auditTab,
  auditTicked,
  businessPeriod,
  entryRow,
  goodsRow,
  houseRow,
  j4List,
  numberRow,
  shopRow,
  shopsOf,
  stateTab,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { supplierFilter } from '@/bill-common/j4/receipts/receiptList'
import { ownShop } from '@/bill-common/j4/newHeader'
import type { ListedReturn } from '@/bill-common/j4/returns/returnLine'
import { store } from '@/core/state/store'
import { sendReturnOrder } from './family'
import { findTypes } from './headerRows'
import type { Header, Line } from './record'

type Listed = ListedReturn<Header>

const sendTab = stateTab('发单状态', 'billSendState', [
  { id: '9', name: '已退回' },
  { id: '2', name: '已同意' },
  { id: '1', name: '已发送' },
  { id: '0', name: '未发送' },
])

export const listDefinition = (): BillListDefinition<Listed, J4Form> => {
  const ofStore = store.loginer.loginerOrganType === '0'
  const list = j4List<Header, Line, Listed>(sendReturnOrder, {
    tabs: [auditTab, sendTab],
    periods: [businessPeriod()],
    rows: [
      supplierFilter,
      shopRow('退货机构', 'shopId', '退货机构检索', { find: shopsOf(0) }),
      houseRow('退货仓库', 'houseId', { shop: 'shopId', refusal: '请选择机构!', title: '退货仓库检索' }),
      goodsRow,
      entryRow('单据类型', 'businessType', '单据类型检索', { clearable: true, find: findTypes }),
      numberRow,
    ],
    keeps: ofStore ? ['shopId'] : [],
  })
  return {
    ...list,
    filter: { ...list.filter, opensWith: () => (ofStore ? { shopId: ownShop() } : {}) },
    batch: [auditTicked(sendReturnOrder)],
  }
}
