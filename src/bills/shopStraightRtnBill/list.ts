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
  type J4Form,
} from '@/bill-common/j4/j4List'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import { centreFilter, supplierFilter } from '@/bill-common/j4/receipts/receiptList'
import type { ListedReturn, ReturnHeader, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { shopStraightRtnBill } from './family'
import { hasSupplier } from './headerRows'

type Listed = ListedReturn<ReturnHeader>

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<ReturnHeader, ReturnLine, Listed>(shopStraightRtnBill, {
    tabs: [auditTab],
    periods: [businessPeriod()],
    rows: [
      centreFilter,
      { ...supplierFilter, shown: hasSupplier },
      shopRow('门店', 'shopId', '门店检索', { find: shopsOf(0) }),
      houseRow('仓库', 'houseId', { shop: 'shopId', refusal: '请选择门店!' }),
      goodsRow,
      entryRow('单据类型', 'businessType', '单据类型检索', {
        clearable: true,
        find: businessTypesOf({ m: 'list4ShopStraightRtnBillQuery' }),
      }),
      numberRow,
    ],
  }),
  batch: [auditTicked(shopStraightRtnBill)],
})
