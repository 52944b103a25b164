import { billScreen } from '@/bill-common/billScreen'
import { makesCounted } from '@/bill-common/j4/lines/countIntoBill'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions, checkHeader } from './actions'
import { contentOf, addLines } from './content'
import { otherOut } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(otherOut, actions())
  return { bill, buttons, content: contentOf(bill) }
})

// The request for a new bill must contain all three lists of changed lines.
const more = () => ({ detailMdf: null, detailDel: null })

export const Create = billScreen(() => {
  const header = {
    ...newHeader(),
    shopDTO: ownShop(),
    autoType: 1,
    businessTypeDTO: {},
  }
  const steps = createSteps(otherOut, { checks: [checkHeader], addLines, more })
  const { bill, buttons } = useNewJ4Bill(otherOut, header, steps)
  return { title: '新增其他出库单', bill, buttons, content: contentOf(bill, makesCounted(otherOut, more)) }
})
