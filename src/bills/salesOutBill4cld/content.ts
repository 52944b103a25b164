import { $qyStateMiddleware } from '@/core/pure/states'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { findClasses, findHouses } from '@/bill-common/cloud/cloudLookups'
import { isHandMade, outBoundReasons } from '@/bill-common/cloud/outBoundHeader'
import { outBoundLines } from '@/bill-common/cloud/outBoundLines'
import { salesOutBill4cld, type Bill, type Header, type Line } from './family'
import { headerTabs } from './headerRows'
import { billCell, calculation, lineCell } from './lineRules'

const { getStateName } = $qyStateMiddleware

const lines = outBoundLines(salesOutBill4cld, {
  title: '编辑中心外销出库单明细',
  reasons: (header) => outBoundReasons(header, '请先选择客户!', '请先选择业务类型!'),
  cell: lineCell,
  calculation,
  houses: ({ rdcDTO }, last) => ({
    addText: last?.name ?? '添加发货仓库',
    lookup: { title: '仓库检索', find: findHouses(rdcDTO?.id) },
  }),
  takesRemovals: true,
  receiverField: 'customerId',
  findClasses,
  scan: {},
})
export const { addLines } = lines

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  ...lines.contentOf(bill, () => !bill.id || (isHandMade(bill.header) && salesOutBill4cld.can('addDetail'))),
  tabs: headerTabs(bill),
  // On these bills, `billStateFlag` has no value for the second check.
  states: ({ billReState, billStateFlag }) => [
    billReState === 1 ? '已复审' : getStateName('stateCld')(billStateFlag ?? ''),
  ],
  cell: billCell(bill),
})
