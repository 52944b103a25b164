import { choiceRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { inEdition, shopWord } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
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
  stateTab,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { findPurchasers } from '@/bill-common/j4/lookups'
import type { ListedReturn, ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { callApi } from '@/server'
import { shopReturnBill } from './family'
import { dateLabel, findTypes, shopLabel, ways } from './headerRows'
import type { Header } from './record'

interface Listed extends ListedReturn<Header> {
  sumAmount?: number
  houseName?: string
}

const sendTab = stateTab('发货状态', 'billSendState', [
  { id: '0', name: '未发送' },
  { id: '1', name: '已发送' },
  { id: '2', name: '已同意' },
  { id: '9', name: '已退回' },
])

/** Returns the values of `autoType` that exist in the customer's edition. */
function offeredWays(): number[] {
  const usual = [1, 14, 10]
  if (inEdition('ED_NUTMEG')) return [...usual, 19, 20]
  return inEdition('ED_DAPHNE') ? [...usual, 22] : usual
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, ReturnLine, Listed>(shopReturnBill, {
    tabs: [auditTab, sendTab],
    periods: [businessPeriod(dateLabel())],
    rows: [
      entryRow('供货商', 'supplierId', '供货商检索', {
        find: (keyword, _form, paging) =>
          callApi<{ suppliers?: Named[] }>('j4common.getOftenEmpShopSupplierList', {
            data: { paged: true, keyword, ...paging },
          }).then(({ suppliers = [] }) => suppliers),
      }),
      shopRow(shopLabel(), 'shopId', `${shopLabel()}检索`),
      houseRow('退货仓库', 'houseId', {
        shop: 'shopId',
        refusal: `请先选择${shopWord()}!`,
        paged: true,
      }),
      goodsRow,
      entryRow('单据类型', 'businessType', '单据类型检索', {
        clearable: true,
        find: findTypes('21'),
      }),
      choiceRow<J4Form>({
        label: '生成方式',
        field: 'autoType',
        title: '生成方式检索',
        choices: () => offeredWays().map((way) => ({ id: String(way), name: ways[way] })),
      }),
      entryRow('采购人', 'stockEmpId', '采购人检索', {
        clearable: true,
        find: (keyword) => findPurchasers(keyword),
      }),
      numberRow,
    ],
  }),
  batch: [auditTicked(shopReturnBill, { reloadsRefused: true })],
})
