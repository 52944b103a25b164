import { billScreen } from '@/bill-common/billScreen'
import { j4Actions } from '@/bill-common/j4/j4Actions'
import { useJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { contentOf } from './content'
import { shopMoveOut } from './family'

export const Details = billScreen(() => {
  const usual = j4Actions(shopMoveOut)
  const { bill, buttons } = useJ4Bill(shopMoveOut, [
    { ...usual.remove, right: 'delete' },
    usual.audit,
    usual.unaudit,
    usual.save,
    usual.weigh,
    usual.unweigh,
    usual.endWeighing,
  ])
  return { bill, buttons, content: contentOf(bill) }
})
