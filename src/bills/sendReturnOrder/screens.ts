import { billScreen } from '@/bill-common/billScreen'
import { createReturnSteps, newReturn } from '@/bill-common/j4/returns/newReturn'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions, needType } from './actions'
import { contentOf, importLines } from './content'
import { sendReturnOrder } from './family'
import { takePrepared } from './prepared'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(sendReturnOrder, actions())
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const prepared = takePrepared()
  const header = prepared?.header ?? { ...newReturn(), supplierDTO: {} }
  const steps = createReturnSteps(sendReturnOrder, { checks: [needType], addLines: importLines })
  const { bill, buttons } = useNewJ4Bill(sendReturnOrder, header, steps, { lines: prepared?.lines })
  return { title: '新增直送退货单', bill, buttons, content: contentOf(bill, Boolean(prepared)) }
})
