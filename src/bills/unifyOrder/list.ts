import { userUrl } from '@/server'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { evaluateTicked } from '@/bill-common/evaluation/deliveries'
import { findEntries } from '@/bill-common/findEntries'
import {
  auditTab,
  auditTicked,
  businessPeriod,
  entryRow,
  j4List,
  numberRow,
  stateTab,
  type J4Form,
} from '@/bill-common/j4/j4List'
import type { ListedReceipt } from '@/bill-common/j4/receipts/receipt'
import { businessTypeFilter, centreFilter, placeFilters } from '@/bill-common/j4/receipts/receiptList'
import { unifyOrder } from './family'
import { dateLabel, type Header, type Line } from './record'

export interface Listed extends ListedReceipt {
  houseName?: string
  sumAmount?: number
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(unifyOrder, {
    tabs: [
      auditTab,
      stateTab('差异状态', 'differenceFlag', [
        { id: '0', name: '无差异' },
        { id: '1', name: '有差异' },
      ]),
    ],
    periods: [businessPeriod(dateLabel())],
    rows: [
      centreFilter,
      ...placeFilters('门店检索'),
      entryRow('品项', 'goodsId', '品项检索', {
        find: (keyword, _form, paging) =>
          findEntries('goods', userUrl('/goods'), {
            ...paging,
            paged: true,
            m: 'list4ShopOrderBill',
            keyword,
          }),
      }),
      businessTypeFilter('list4ShopOrderBill'),
      numberRow,
    ],
    omitsUnchosen: true,
  }),
  // Audited bills can be ticked as well, for the evaluation of centres.
  isAudited: undefined,
  batch: [
    auditTicked(unifyOrder, {
      among: ({ billState }) => billState === 0,
      missing: '请选择未审核单据！',
    }),
    evaluateTicked({ billType: '33', ofCentre: true }),
  ],
})
