import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { areDatesDays } from '@/bill-common/editions'
import type { Named } from '@/bill-common/family'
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
  shopRow,
  stateTab,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { supplementFilter } from '@/bill-common/j4/receipts/receiptList'
import { callApi } from '@/server'
import { fallBackTo } from '@/ui/messages'
import { batchChecks } from './audit'
import { shopOrder } from './family'
import { arrivalLabel, dateLabel, hasSupplements, type Header, type Line } from './record'
import { findOrderTypes } from './requests'

export interface Listed extends Header {
  id: string
  checked?: boolean
  houseName?: string
  sumAmount?: number
}

const urgencyTab = {
  ...stateTab('是否加急', 'urgentFlag', [
    { id: 'true', name: '加急' },
    { id: 'false', name: '不加急' },
  ]),
  body: ({ id }: { id: string | null }) => ({ urgentFlag: id === null ? null : id === 'true' }),
}

/** If areas can't be read, the list is empty. */
const areaRow = entryRow('区域', 'shopAreaId', '区域检索', {
  find: (keyword, _form, paging) =>
    callApi<{ shopareaData?: Named[] }>('j4common.getShopAreaList', {
      data: { keyword, ...paging, selAll: 'on' },
    })
      .then(({ shopareaData }) => shopareaData ?? [])
      .catch(fallBackTo([])),
  after: (form) => (form.shopId = undefined),
})

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(shopOrder, {
    tabs: [auditTab, urgencyTab],
    always: { progress: null },
    periods: [
      { ...businessPeriod(dateLabel()), wholeDays: areDatesDays() },
      {
        label: arrivalLabel(),
        begin: 'arriveDateStart',
        end: 'arriveDateEnd',
        empty: '',
        wholeDays: areDatesDays(),
      },
    ],
    rows: [
      areaRow,
      shopRow('门店', 'shopId', '门店检索', {
        find: (keyword, { shopAreaId }, paging) =>
          callApi<{ shops?: Named[] }>('j4common.getUserManageShop', {
            data: { ...paging, keyword, shoparea: shopAreaId?.id ?? '', orgFlag: 0 },
          }).then(({ shops = [] }) => shops),
      }),
      houseRow('仓库', 'houseId', { shop: 'shopId', refusal: '请先选择门店!' }),
      goodsRow,
      ...approvalRows(shopOrder),
      entryRow('单据类型', 'businessType', '单据类型检索', { clearable: true, find: findOrderTypes }),
      { ...supplementFilter, shown: hasSupplements },
      numberRow,
    ],
    afterBack: 'confirmed',
  }),
  batch: [auditTicked(shopOrder, { right: 'batch', ...batchChecks, reloadsRefused: true })],
})
