import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { shopWord } from '@/bill-common/editions'
import {
  auditTab,
  auditTicked,
  businessPeriod,
  goodsRow,
  houseRow,
  j4List,
  numberRow,
  recheckTabOpenFirst,
  shopRow,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { otherOut } from './family'
import { shopLabel, type Header, type Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
  expressFlag?: boolean
  houseName?: string
  detailCount?: number
  sumOutMoney?: number
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(otherOut, {
    tabs: [auditTab, recheckTabOpenFirst],
    periods: [businessPeriod()],
    rows: [
      shopRow(shopLabel(), 'shopId', `${shopLabel()}检索`),
      houseRow('出库仓库', 'outHouseId', { shop: 'shopId', refusal: `请选择${shopWord()}!` }),
      goodsRow,
      numberRow,
    ],
  }),
  batch: [auditTicked(otherOut)],
})
