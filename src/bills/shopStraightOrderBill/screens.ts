import { billScreen } from '@/bill-common/billScreen'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { addLines } from './addLines'
import { contentOf } from './content'
import { shopStraightOrderBill } from './family'
import type { Header } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(shopStraightOrderBill, actions())
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const header: Header = {
    ...newHeader(),
    rdcDTO: ownShop(['1']),
    shopDTO: {},
    supplierDTO: {},
    businessTypeDTO: {},
    arriveDate: Date.now(),
    expressFlag: false,
  }
  const { bill, buttons } = useNewJ4Bill(
    shopStraightOrderBill,
    header,
    createSteps(shopStraightOrderBill, { addLines }),
  )
  return { title: '新增直通订货单', bill, buttons, content: contentOf(bill) }
})
