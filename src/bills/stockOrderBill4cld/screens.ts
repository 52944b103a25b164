import { billScreen } from '@/bill-common/billScreen'
import { arrivalAfter, newCloudHeader } from '@/bill-common/cloud/cloudBill'
import { useCloudBill, useNewCloudBill } from '@/bill-common/cloud/useCloudBill'
import { actions, leaving } from './actions'
import { contentOf, addLines } from './content'
import { stockOrderBill4cld, INTERVAL } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useCloudBill(stockOrderBill4cld, { actions, leaving })
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const { bill, buttons } = useNewCloudBill(stockOrderBill4cld, {
    header() {
      const header = newCloudHeader({ id: '0450_0030_0600', name: '中心采购订货单' })
      return {
        ...header,
        arriveDate: arrivalAfter(header.businessDate, INTERVAL),
        ediSendState: 1,
        supplierDTO: {},
      }
    },
    addLines,
  })
  return { title: '新增中心采购订货单', bill, buttons, content: contentOf(bill) }
})
