import { billScreen } from '@/bill-common/billScreen'
import { arrivalAfter, newCloudHeader } from '@/bill-common/cloud/cloudBill'
import { useCloudBill, useNewCloudBill } from '@/bill-common/cloud/useCloudBill'
import { actions, leaving } from './actions'
import { contentOf, addLines } from './content'
import { stockApplyBill4cld, INTERVAL } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useCloudBill(stockApplyBill4cld, { actions, leaving })
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const { bill, buttons } = useNewCloudBill(stockApplyBill4cld, {
    header() {
      const header = newCloudHeader({ id: '0450_0025_0300', name: '中心采购申请单' })
      return { ...header, arriveDate: arrivalAfter(header.businessDate, INTERVAL) }
    },
    addLines,
  })
  return { title: '新增中心采购申请单', bill, buttons, content: contentOf(bill) }
})
