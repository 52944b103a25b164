import { billScreen } from '@/bill-common/billScreen'
import { useCloudBill } from '@/bill-common/cloud/useCloudBill'
import { actions, leaving } from './actions'
import { contentOf } from './content'
import { unifyReturnBill4cld } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useCloudBill(unifyReturnBill4cld, { actions, leaving })
  return { bill, buttons, content: contentOf(bill) }
})
