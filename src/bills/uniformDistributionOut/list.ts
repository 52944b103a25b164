import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { shortPeriod } from '@/bill-common/j4/fewDays'
import {
  auditTab,
  businessPeriod,
  entryRow,
  houseRow,
  j4List,
  numberRow,
  orderGoodsRow,
  recheckTabOpenFirst,
  shopRow,
  shopsOf,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { businessTypesOf } from '@/bill-common/j4/lookups'
import { supplementFilter } from '@/bill-common/j4/receipts/receiptList'
import { auditTickedWarned } from '@/bill-common/j4/warnedAudit'
import { uniformDistributionOut } from './family'
import { dateLabel } from './headerRows'
import { isOn, type Header, type Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
  detailCount?: number
  sumSendMoney?: number
  sumAmount?: number
  inHouseName?: string
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(uniformDistributionOut, {
    tabs: [auditTab, recheckTabOpenFirst],
    periods: [
      businessPeriod(dateLabel(), shortPeriod),
      { label: '到货日期', begin: 'arriveDateStart', end: 'arriveDateEnd', empty: '' },
    ],
    rows: [
      shopRow('配送中心', 'rdcId', '配送中心检索', { find: shopsOf(1) }),
      shopRow('门店', 'inShopId', '门店检索', { find: shopsOf(0) }),
      houseRow('仓库', 'houseId', { shop: 'inShopId', refusal: '请先选择门店!' }),
      orderGoodsRow,
      entryRow('单据类型', 'businessType', '单据类型检索', {
        shown: () => isOn('seeBillType'),
        clearable: true,
        find: businessTypesOf({ m: 'list4DistributionOutListBill' }),
      }),
      supplementFilter,
      numberRow,
    ],
  }),
  batch: [auditTickedWarned(uniformDistributionOut)],
})
