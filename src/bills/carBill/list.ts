import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import {
  auditTab,
  auditTicked,
  businessPeriod,
  goodsRow,
  houseRow,
  j4List,
  numberRow,
  shopRow,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { carBill } from './family'
import type { Header, Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
  detailCount?: number
}

const houseOfShop = (label: string, field: string) =>
  houseRow(label, field, { shop: 'shopId', refusal: '请先选择机构!', title: `${label}检索` })

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(carBill, {
    tabs: [auditTab],
    periods: [businessPeriod()],
    rows: [
      shopRow('机构', 'shopId', '机构检索', {
        after: (form) => Object.assign(form, { inHouseId: undefined, outHouseId: undefined }),
      }),
      houseOfShop('成品仓库', 'inHouseId'),
      houseOfShop('材料仓库', 'outHouseId'),
      goodsRow,
      numberRow,
    ],
  }),
  batch: [auditTicked(carBill, { reloadsRefused: true })],
})
