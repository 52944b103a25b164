import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { inEdition } from '@/bill-common/editions'
import {
  auditTab,
  businessPeriod,
  entryRow,
  goodsRow,
  houseRow,
  j4List,
  numberRow,
  recheckTabOpenFirst,
  shopRow,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { checkBill } from './family'
import { findBusinessTypes } from './lookups'
import type { Header, Line } from './record'

export interface Listed extends Header {
  id: string
  /** State of the second check; on the bill itself it is `billReState`. */
  reCheckState?: number
  /** Above 0 if goods are missing. */
  sumPLMoney?: number
  detailCount?: number
  sumAmount?: number
}

export function listDefinition(): BillListDefinition<Listed, J4Form> {
  const shop = inEdition('ED_ALDER') ? '盘点公司' : '盘点机构'
  return j4List<Header, Line, Listed>(checkBill, {
    tabs: [auditTab, recheckTabOpenFirst],
    periods: [businessPeriod('盘点日期')],
    rows: [
      shopRow(shop, 'shopId', `${shop}检索`, { after: (form) => (form.houseId = undefined) }),
      houseRow('盘点仓库', 'houseId', { shop: 'shopId', refusal: '请先选择机构!' }),
      goodsRow,
      entryRow('单据类型', 'businessType', '单据类型检索', {
        clearable: true,
        find: findBusinessTypes,
      }),
      numberRow,
    ],
    afterBack: 'empty',
  })
}
