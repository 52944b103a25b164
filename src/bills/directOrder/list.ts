import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { inEdition } from '@/bill-common/editions'
import { batchQuestion } from '@/bill-common/j4/freeGoods'
import { isWeighingFree } from '@/bill-common/j4/j4Header'
import {
  auditTab,
  auditTicked,
  businessPeriod,
  entryRow,
  goodsRow,
  j4List,
  numberRow,
  type J4Form,
} from '@/bill-common/j4/j4List'
import type { ListedReceipt } from '@/bill-common/j4/receipts/receipt'
import {
  businessTypeFilter,
  centreFilter,
  differenceTab,
  placeFilters,
  supplementFilter,
  supplierFilter,
} from '@/bill-common/j4/receipts/receiptList'
import { directOrder } from './family'
import { isOn, returnStates, type Header, type Line } from './record'

export interface Listed extends ListedReceipt {
  inHouseName?: string
}

/** Suppliers are hidden from the stores of one customer. */
export const isSupplierShown = () => !inEdition('ED_GINKGO')

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(directOrder, {
    tabs: [auditTab, differenceTab],
    always: { rtnState: null },
    periods: [businessPeriod()],
    rows: [
      { ...supplierFilter, shown: isSupplierShown },
      centreFilter,
      ...placeFilters('机构检索'),
      goodsRow,
      entryRow('退货状态', 'rtnState', '退货状态', {
        find: async () => returnStates.map((name, code) => ({ id: String(code), name })),
      }),
      businessTypeFilter('list4ShopStraightInBill'),
      supplementFilter,
      numberRow,
    ],
    passing: ['openSupplement'],
  }),
  // Bills that are being weighed can't be ticked either.
  isAudited: (bill) => bill.billState === 1 || !isWeighingFree(bill),
  batch: [
    auditTicked(directOrder, {
      question: batchQuestion({ resource: 'shopstraightinbills', isOn: () => isOn('checkPrice') }),
      reloadsRefused: true,
    }),
  ],
})
