import { billScreen } from '@/bill-common/billScreen'
import { j4Actions } from '@/bill-common/j4/j4Actions'
import { useJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { contentOf } from './content'
import { shopMoveIn } from './family'

export const Details = billScreen(() => {
  const usual = j4Actions(shopMoveIn)
  const { bill, buttons } = useJ4Bill(shopMoveIn, [usual.audit, usual.unaudit, usual.save])
  return { bill, buttons, content: contentOf(bill) }
})
