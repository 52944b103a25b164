import { store } from '@/core/state/store'
import type { BillListDefinition } from '@/bill-common/bill-list/useBillList'
import { areDatesDays } from '@/bill-common/editions'
import { evaluateTicked } from '@/bill-common/evaluation/deliveries'
import { batchQuestion } from '@/bill-common/j4/freeGoods'
import { isUnaudited } from '@/bill-common/j4/j4Header'
import {
  approvalRows,
  auditTab,
  auditTicked,
  businessPeriod,
  goodsRow,
  j4List,
  type J4Form,
} from '@/bill-common/j4/j4List'
import type { ListedReceipt } from '@/bill-common/j4/receipts/receipt'
import {
  businessTypeFilter,
  differenceTab,
  placeFilters,
  supplementFilter,
  supplierFilter,
} from '@/bill-common/j4/receipts/receiptList'
import { showConfirm } from '@/ui/messages'
import { sendOrder } from './family'
import { isOn, type Header, type Line } from './record'

export interface Listed extends ListedReceipt {
  houseName?: string
}

export const listDefinition = (): BillListDefinition<Listed, J4Form> => ({
  ...j4List<Header, Line, Listed>(sendOrder, {
    tabs: [auditTab, differenceTab],
    periods: [{ ...businessPeriod(), wholeDays: areDatesDays() }],
    rows: [
      supplierFilter,
      ...placeFilters('门店检索'),
      goodsRow,
      ...approvalRows(sendOrder),
      businessTypeFilter('list4ShopDirectInBill'),
      supplementFilter,
      { kind: 'text', label: '单号', field: 'sysBillCode', placeholder: '请输入系统或手工单号' },
    ],
    afterBack: 'confirmed',
  }),
  // Audited bills can be ticked as well, for the evaluation of suppliers.
  isAudited: undefined,
  batch: [
    auditTicked<Listed>(sendOrder, {
      // The server refuses all bills if one of them is audited.
      among: isUnaudited,
      question: batchQuestion({ resource: 'shopdirectinbills', isOn: () => isOn('checkPrice') }),
      reloadsRefused: true,
      tell: (message) => showConfirm({ message }),
    }),
    evaluateTicked({ billType: '42' }, () => store.systemParams.sysSupplierEvaluate !== 0),
  ],
})
