import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { shopWord } from '@/bill-common/editions'
import {
  approvalRows,
  auditTab,
  auditTicked,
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
import { insideMoveBill } from './family'
import { findBillTypes } from './headerRows'
import type { Header, Line } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
  detailCount?: number
  sumOutMoney?: number
  sumTaxOutMoney?: number
  sumAmount?: number
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(insideMoveBill, {
    tabs: [auditTab, recheckTabOpenFirst],
    periods: [businessPeriod()],
    rows: [
      shopRow(shopWord(), 'shopId', `${shopWord()}检索`, {
        after: (form) => Object.assign(form, { outHouseId: undefined, inHouseId: undefined }),
      }),
      houseRow('出库仓库', 'outHouseId', {
        shop: 'shopId',
        refusal: `请先选择${shopWord()}！`,
        title: '调出仓库检索',
        m: 'getAllHouseList',
      }),
      houseRow('入库仓库', 'inHouseId', {
        shop: 'shopId',
        refusal: `请选择${shopWord()}!`,
        title: '入库仓库检索',
        m: 'getAllHouseList',
      }),
      goodsRow,
      ...approvalRows(insideMoveBill),
      entryRow('单据类型', 'businessType', '单据类型检索', {
        clearable: true,
        find: (keyword, _form, paging) => findBillTypes({ keyword, ...paging }),
      }),
      numberRow,
    ],
    always: { progress: null },
    afterBack: 'confirmed',
  }),
  batch: [auditTicked(insideMoveBill, { reloadsRefused: true })],
})
