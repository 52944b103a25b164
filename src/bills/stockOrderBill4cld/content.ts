import { $qyStateMiddleware } from '@/core/pure/states'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { auditLabel } from '@/bill-common/cloud/cloudBill'
import { purchaseReasons } from '@/bill-common/cloud/inBoundHeader'
import type { InBoundLine } from '@/bill-common/cloud/inBoundLine'
import { inBoundLines } from '@/bill-common/cloud/inBoundLines'
import { stockOrderBill4cld, isHandMade, type Bill, type Header } from './family'
import { headerTabs } from './headerRows'
import { goodsPicker, lineCell } from './lineRules'

const ediLabel = $qyStateMiddleware.getStateName('sendStateCld')

const lines = inBoundLines(stockOrderBill4cld, {
  title: '编辑中心采购订货单明细',
  reasons: purchaseReasons,
  cell: lineCell,
  picker: goodsPicker,
  allowsSame: () => stockOrderBill4cld.can('inputMultipleDetails'),
  search: () => ({ fields: 'code,name,pinYin,barCode' }),
})
export const { addLines } = lines

export const contentOf = (bill: Bill): ContentDefinition<Header, InBoundLine> => ({
  ...lines.contentOf(bill, () => bill.isEditable() && (!bill.id || isHandMade(bill.header))),
  tabs: headerTabs(bill),
  states: (header) => [
    typeof header.ediSendState === 'string' ? ediLabel(header.ediSendState) : undefined,
    auditLabel(header),
  ],
})
