import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { shortPeriod } from '@/bill-common/j4/fewDays'
import {
  auditTab,
  businessPeriod,
  entryRow,
  goodsRow,
  houseRow,
  j4List,
  numberRow,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { supplementFilter } from '@/bill-common/j4/receipts/receiptList'
import { ediTab } from '@/bill-common/j4/orders/supplierOrder'
import { auditTickedWarned } from '@/bill-common/j4/warnedAudit'
import { shopStraightOrderBill } from './family'
import { findCentres, findStores, findSuppliers, findTypes } from './headerRows'
import type { Header, Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
}

const paged = true

export function listDefinition(): BillListDefinition<Listed, J4Form> {
  const list = j4List<Header, Line, Listed>(shopStraightOrderBill, {
    tabs: [auditTab, ediTab],
    periods: [
      businessPeriod(),
      { label: '到货日期', begin: 'arriveDateStart', end: 'arriveDateEnd', empty: '' },
    ],
    rows: [
      entryRow('供货商', 'supplierId', '供货商检索', { find: findSuppliers({ selAll: 'on' }) }),
      entryRow('配送中心', 'rdcId', '配送中心检索', { find: findCentres({ paged }) }),
      houseRow('发货仓库', 'outHouseId', {
        shop: 'rdcId',
        refusal: '请先选择配送中心!',
        m: 'list4ShopOutHoserOrderBill',
        paged,
        more: { paged },
      }),
      entryRow('门店', 'shopId', '门店检索', { find: findStores(0) }),
      houseRow('收货仓库', 'houseId', {
        shop: 'shopId',
        refusal: '请先选择门店!',
        m: 'list4ShopInHoserOrderBill',
        paged,
        more: { paged },
      }),
      entryRow('单据类型', 'businessType', '单据类型检索', { clearable: true, find: findTypes }),
      goodsRow,
      supplementFilter,
      numberRow,
    ],
    passing: ['openSupplement'],
  })
  return {
    ...list,
    // For two customers, the list starts with the last few days only. The filter page keeps the usual period.
    unfiltered: () => ({ ...list.unfiltered?.(), businessDateStart: shortPeriod.startFor() }),
    batch: [auditTickedWarned(shopStraightOrderBill, { asksInQuery: true })],
  }
}
