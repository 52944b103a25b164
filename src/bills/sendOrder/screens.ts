import { billScreen } from '@/bill-common/billScreen'
import { useJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { contentOf } from './content'
import { sendOrder } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(sendOrder, actions())
  return { bill, buttons, content: contentOf(bill), maxBtn: 5 }
})
