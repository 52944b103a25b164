import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { areDatesDays } from '@/bill-common/editions'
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
  type J4Form,
} from '@/bill-common/j4/j4List'
import { supplementFilter } from '@/bill-common/j4/receipts/receiptList'
import { arriveLabel, ediTab, type OrderedLine } from '@/bill-common/j4/orders/supplierOrder'
import type { Named } from '@/bill-common/family'
import { callApi } from '@/server'
import { directOrderBill } from './family'
import { BILL_TYPE, type Header } from './record'

export interface Listed extends Header {
  id: string
  checked?: boolean
}

const areaRow = entryRow('区域', 'shopAreaId', '区域检索', {
  find: (keyword, _form, paging) =>
    callApi<{ shopareaData?: Named[] }>('j4common.getShopAreaList', {
      data: { ...paging, keyword, selAll: 'on' },
    }).then(({ shopareaData = [] }) => shopareaData),
  after: (form) => (form.shopId = undefined),
})

const storeRow = shopRow('门店', 'shopId', '门店检索', {
  find: (keyword, { shopAreaId }, paging) =>
    callApi<{ shops?: Named[] }>('j4common.getUserManageShop', {
      data: { ...paging, keyword, orgFlag: 0, shoparea: shopAreaId?.id },
    }).then(({ shops = [] }) => shops),
})

const supplierRow = entryRow('供货商', 'supplierId', '供货商检索', {
  find: (keyword, _form, paging) =>
    callApi<{ suppliers?: Named[] }>('j4common.getOftenEmpShopSupplierList', {
      data: { ...paging, paged: true, keyword, selAll: 'on' },
    }).then(({ suppliers = [] }) => suppliers),
})

const typeRow = entryRow('单据类型', 'businessType', '单据类型检索', {
  clearable: true,
  find: (keyword, _form, paging) =>
    callApi<{ businessTypes?: Named[] }>('j4common.getBusinessTypes', {
      data: { ...paging, paged: true, keyword, billType: String(BILL_TYPE) },
    }).then(({ businessTypes = [] }) => businessTypes),
})

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, OrderedLine, Listed>(directOrderBill, {
    tabs: [auditTab, ediTab],
    periods: [
      { ...businessPeriod(), wholeDays: areDatesDays() },
      {
        label: arriveLabel(),
        begin: 'arriveDateStart',
        end: 'arriveDateEnd',
        empty: null,
        wholeDays: areDatesDays(),
      },
    ],
    rows: [
      areaRow,
      storeRow,
      houseRow('收货仓库', 'houseId', {
        shop: 'shopId',
        refusal: '请先选择门店!',
        title: '收货仓库检索',
        paged: true,
      }),
      supplierRow,
      ...approvalRows(directOrderBill),
      typeRow,
      goodsRow,
      supplementFilter,
      numberRow,
    ],
    passing: ['openSupplement'],
    afterBack: 'confirmed',
  }),
  batch: [auditTicked(directOrderBill, { reloadsRefused: true })],
})
