import { billScreen } from '@/bill-common/billScreen'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { contentOf, addLines } from './content'
import { followPair, newPair } from './directions'
import { insideMoveBill } from './family'

export const Details = billScreen(() => {
  const pair = newPair()
  const { bill, buttons } = useJ4Bill(insideMoveBill, actions(pair))
  followPair(bill, pair)
  return { bill, buttons, content: contentOf(bill, pair), maxBtn: 5 }
})

export const Create = billScreen(() => {
  const header = {
    ...newHeader(),
    autoType: 1,
    houseManageDTO: {},
    insideMoveType: '',
    manualCode: '',
    // Only users of a store or a distribution centre have warehouses of their own.
    shopDTO: ownShop(['0', '1']),
    inHouseDTO: {},
    outHouseDTO: {},
    businessTypeDTO: {},
    billBom: [],
    billFood: [],
  }

  const pair = newPair()
  // The server reads new lines from `detailAdd`, and accepts no `details` beside it.
  const steps = createSteps(insideMoveBill, { addLines, more: () => ({ details: undefined }) })
  const { bill, buttons } = useNewJ4Bill(insideMoveBill, header, steps)
  return { title: '新增内部调拨单', bill, buttons, content: contentOf(bill, pair) }
})
