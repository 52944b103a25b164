import { billScreen } from '@/bill-common/billScreen'
import { newOutBoundHeader } from '@/bill-common/cloud/outBoundHeader'
import { useCloudBill, useNewCloudBill } from '@/bill-common/cloud/useCloudBill'
import { actions, leaving } from './actions'
import { contentOf, addLines } from './content'
import { distributionOutBill4cld, INTERVAL } from './family'
import { readParams } from './params'

export const Details = billScreen(() => {
  const { bill, buttons } = useCloudBill(distributionOutBill4cld, { actions, leaving, readParams })
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const { bill, buttons } = useNewCloudBill(distributionOutBill4cld, {
    header: () => ({
      ...newOutBoundHeader({ id: '0430_0020_0100', name: '中心统配出库单' }, INTERVAL),
      expressFlag: false,
      freight: 0,
    }),
    addLines,
    asksOnce: true,
  })
  return { title: '新增中心统配出库单', bill, buttons, content: contentOf(bill) }
})
