import { choiceRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { inEdition } from '@/bill-common/editions'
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
  type J4Form,
} from '@/bill-common/j4/j4List'
import { auditTickedWarned } from '@/bill-common/j4/warnedAudit'
import { salesOut } from './family'
import { customersWith, ways } from './headerRows'
import type { Header, Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
  detailCount?: number
  sumSendMoney?: number
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(salesOut, {
    tabs: [auditTab, recheckTabOpenFirst],
    periods: [businessPeriod()],
    rows: [
      shopRow('机构', 'shopId', '机构检索', { after: (form) => (form.houseId = undefined) }),
      houseRow('发货仓库', 'houseId', {
        shop: 'shopId',
        refusal: '请先选择机构!',
        title: '发货仓库检索',
        m: 'list4ShopOrderBill',
        more: { selAll: 'on' },
      }),
      entryRow('客户', 'customerId', '客户检索', { find: customersWith({ selAll: 'on' }) }),
      orderGoodsRow,
      choiceRow<J4Form>({
        label: '生成方式',
        field: 'autoType',
        title: '生成方式检索',
        choices: () => ways.filter(({ id }) => id !== '22' || inEdition('ED_DAPHNE')),
      }),
      numberRow,
    ],
    omitsUnchosen: true,
  }),
  batch: [auditTickedWarned(salesOut, { triesAgain: true })],
})
