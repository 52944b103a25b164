import { billScreen } from '@/bill-common/billScreen'
import { useJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { contentOf } from './content'
import { unifyOrder } from './family'
import { useReceivingMode, type ReceivingMode } from './useReceivingMode'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(
    unifyOrder,
    actions(() => mode),
  )
  const mode: ReceivingMode = useReceivingMode(bill)
  return { bill, buttons, content: contentOf(bill, mode), maxBtn: 5 }
})
