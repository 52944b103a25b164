import { $qyStateMiddleware } from '@/core/pure/states'
import type { Refusal } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { inBoundLines } from '@/bill-common/cloud/inBoundLines'
import { stockApplyBill4cld, type Bill, type Header, type Line } from './family'
import { headerTabs } from './headerRows'
import { goodsPicker, lineCell } from './lineRules'

const { getStateName } = $qyStateMiddleware

/** A new bill needs a person with id and name. On a stored bill, any record will do. */
const lacksPerson = ({ id, busUser }: Header) => !busUser || (!id && !(busUser.id && busUser.name))

const reasons: Refusal<Header>[] = [
  { applies: ({ rdcDTO }) => !rdcDTO?.id, message: '请先选择配送中心!' },
  { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!' },
  { applies: ({ arriveDate }) => !arriveDate, message: '请先选择到货日期!' },
  { applies: lacksPerson, message: '请先选择业务人!' },
]

const lines = inBoundLines(stockApplyBill4cld, {
  title: '编辑中心采购申请单明细',
  reasons: () => reasons,
  cell: lineCell,
  picker: goodsPicker,
  keepsHouses: ({ fatherId }) => Boolean(fatherId),
})
export const { addLines } = lines

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  ...lines.contentOf(bill),
  tabs: headerTabs(bill),
  states: ({ assignState, billStateFlag }) => [
    getStateName('assignStateCld')(assignState ?? ''),
    getStateName('stateCld')(billStateFlag ?? ''),
  ],
})
