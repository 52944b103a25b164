import { billScreen } from '@/bill-common/billScreen'
import { createReturnSteps, newReturn } from '@/bill-common/j4/returns/newReturn'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { contentOf, importLines } from './content'
import { shopStraightRtnBill } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(shopStraightRtnBill, actions())
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const steps = createReturnSteps(shopStraightRtnBill, { addLines: importLines })
  const { bill, buttons } = useNewJ4Bill(shopStraightRtnBill, { ...newReturn(), supplierDTO: {} }, steps)
  return { title: '新增门店直通退货单', bill, buttons, content: contentOf(bill) }
})
