import { choiceRow } from '@/bill-common/bill-list/filterRows'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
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
import { approvalRows, goodsRow, j4List, numberRow, type J4Form } from '@/bill-common/j4/j4List'
import { stockQuotation } from './family'
import type { Header, Line } from './record'

export const listDefinition = (): BillListDefinition<ListedInquiry, J4Form> => ({
  ...j4List<Header, Line, ListedInquiry>(stockQuotation, {
    tabs: inquiryTabs('planState', 'reChecked'),
    periods: [{ label: '报价日期', begin: 'quotationDateStart', end: 'quotationDateEnd' }],
    rows: [
      buyerRow('buyerId'),
      sellerRow('sellerId'),
      ediRow([{ id: '9', name: '已退回' }]),
      ...classRows('bigClassId', 'smallClassId'),
      goodsRow,
      ...approvalRows(stockQuotation),
      yesNoRow('写入价格方案', 'hasGeneratePlan'),
      yesNoRow('原始报价单', 'originalQuotation'),
      choiceRow<J4Form>({
        label: '生成方式',
        field: 'autoType',
        title: '生成方式检索',
        choices: () => ['自动生成', '手动生成', '采购申请单'].map((name, id) => ({ id: String(id), name })),
      }),
      numberRow,
    ],
    always: { progress: null },
    afterBack: 'confirmed',
  }),
  // Audited bills can be ticked as well: the server reports a result for each.
  isAudited: undefined,
  batch: [auditInquiries(stockQuotation)],
})
