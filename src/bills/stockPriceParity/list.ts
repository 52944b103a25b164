import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import type { Named } from '@/bill-common/family'
import {
  auditInquiries,
  buyerRow,
  classRows,
  ediRow,
  inquiryTabs,
  sellerRow,
  yesNoRow,
  type ListedInquiry,
} from '@/bill-common/j4/inquiry/inquiryList'
import {
  approvalRows,
  businessPeriod,
  entryRow,
  goodsRow,
  j4List,
  numberRow,
  type J4Form,
} from '@/bill-common/j4/j4List'
import { callApi } from '@/server'
import { stockPriceParity } from './family'
import { BILL_TYPE, type Header, type Line } from './record'

export const listDefinition = (): BillListDefinition<ListedInquiry, J4Form> => ({
  ...j4List<Header, Line, ListedInquiry>(stockPriceParity, {
    tabs: inquiryTabs('billState', 'reCheckState'),
    periods: [businessPeriod('比价日期')],
    rows: [
      buyerRow('shopId'),
      sellerRow('supplierId'),
      ediRow([], 2),
      entryRow('采购报价单', 'fatherId', '采购报价单检索', {
        find: (keyword, _form, paging) =>
          callApi<{ base?: Named[] }>('stockPriceParity.getListByKeyword', {
            data: { keyword, ...paging },
          }).then(({ base = [] }) => base),
      }),
      ...classRows('goodsBigTypeId', 'goodsSmallTypeId'),
      goodsRow,
      ...approvalRows(stockPriceParity),
      entryRow('单据类型', 'businessType', '单据类型检索', {
        clearable: true,
        find: (keyword, _form, paging) =>
          callApi<{ businessTypes?: Named[] }>('j4common.getBusinessTypes', {
            data: { paged: true, keyword, billType: String(BILL_TYPE), ...paging },
          }).then(({ businessTypes = [] }) => businessTypes),
      }),
      yesNoRow('写入价格方案', 'hasOrder'),
      numberRow,
    ],
    always: { progress: null },
    afterBack: 'confirmed',
  }),
  isAudited: ({ planState }) => planState === 1,
  batch: [auditInquiries(stockPriceParity)],
})
