import { choiceRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import {
  approvalRows,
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
import { breakBill } from './family'
import type { Header, Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
  detailCount?: number
  sumOutMoney?: number
  sumTaxOutMoney?: number
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(breakBill, {
    tabs: [auditTab],
    periods: [businessPeriod()],
    rows: [
      shopRow('出库机构', 'shopId', '机构检索', { after: (form) => (form.outHouseId = undefined) }),
      houseRow('出库仓库', 'outHouseId', { shop: 'shopId', refusal: '请选择机构!', m: 'getAllHouseList' }),
      goodsRow,
      ...approvalRows(breakBill),
      numberRow,
      choiceRow({
        label: '预估报损',
        field: 'reckonBreak',
        title: '预估报损检索',
        searches: true,
        choices: () => [
          { id: '0', name: '否' },
          { id: '1', name: '是' },
        ],
      }),
    ],
    always: { progress: null },
    afterBack: 'confirmed',
  }),
  batch: [auditTicked(breakBill)],
})
