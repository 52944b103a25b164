import { billScreen } from '@/bill-common/billScreen'
import { newCloudHeader } from '@/bill-common/cloud/cloudBill'
import { useCloudBill, useNewCloudBill } from '@/bill-common/cloud/useCloudBill'
import { actions, leaving } from './actions'
import { contentOf, addLines } from './content'
import { stockInBill4cld } from './family'
import { readParams } from './params'

export const Details = billScreen(() => {
  const { bill, buttons } = useCloudBill(stockInBill4cld, { actions, leaving, readParams })
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const { bill, buttons } = useNewCloudBill(stockInBill4cld, {
    header: () => ({
      ...newCloudHeader({ id: '0430_0010_0100', name: '中心采购入库单' }),
      supplierDTO: {},
    }),
    readParams,
    addLines,
  })
  return { title: '新增中心采购入库单', bill, buttons, content: contentOf(bill) }
})
