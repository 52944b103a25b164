import { billScreen } from '@/bill-common/billScreen'
import { createReturnSteps, newReturn } from '@/bill-common/j4/returns/newReturn'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { contentOf, importLines } from './content'
import { uniformDistributionRtnBill } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(uniformDistributionRtnBill, actions())
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const steps = createReturnSteps(uniformDistributionRtnBill, { addLines: importLines })
  const { bill, buttons } = useNewJ4Bill(
    uniformDistributionRtnBill,
    { ...newReturn(), departmentDTO: {} },
    steps,
  )
  return { title: '新增统配退货单', bill, buttons, content: contentOf(bill) }
})
