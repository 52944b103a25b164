import { billScreen } from '@/bill-common/billScreen'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { contentOf, addLines } from './content'
import { moveOrder } from './family'
import { presetInSide } from './headerRows'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(moveOrder, actions())
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const header = {
    ...newHeader(),
    inShopDTO: {},
    inHouseDTO: {},
    outShopDTO: {},
    outHouseDTO: {},
    manualCode: '',
  }
  // The server reads new lines from `detailAdd`, and accepts no `details` beside it.
  const steps = createSteps(moveOrder, { addLines, more: () => ({ details: undefined }) })
  const { bill, buttons } = useNewJ4Bill(moveOrder, header, steps, { preset: presetInSide })
  return { title: '新增调拨申请单', bill, buttons, content: contentOf(bill) }
})
