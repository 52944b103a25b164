import { billScreen } from '@/bill-common/billScreen'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions, checkMaterials } from './actions'
import { contentOf, addLines } from './content'
import { carBill } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(carBill, actions)
  return { bill, buttons, content: contentOf(bill), maxBtn: 4 }
})

export const Create = billScreen(() => {
  const header = {
    ...newHeader(),
    autoType: 1,
    businessTypeDTO: {},
    inHouseDTO: {},
    outHouseDTO: {},
    // Users of an area or of the whole enterprise have no organisation of their own: they choose one.
    shopDTO: ownShop(['0', '1']),
    manualCode: '',
  }

  const steps = createSteps(carBill, { checks: [checkMaterials], addLines })
  const { bill, buttons } = useNewJ4Bill(carBill, header, steps)
  return { title: '新增加工单', bill, buttons, content: contentOf(bill) }
})
