import { refuseWhileOpen } from '@/bill-common/actions'
import { billScreen } from '@/bill-common/billScreen'
import { newCloudHeader } from '@/bill-common/cloud/cloudBill'
import { useCloudBill, useNewCloudBill } from '@/bill-common/cloud/useCloudBill'
import { actions, leaving, headerReasons } from './actions'
import { contentOf, addLines } from './content'
import { centerInside4cld, BILL_TYPE } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useCloudBill(centerInside4cld, { actions, leaving })
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const { bill, buttons } = useNewCloudBill(centerInside4cld, {
    header: () => ({
      ...newCloudHeader({ id: BILL_TYPE, name: '中心内其他调拨' }),
      outStore: { id: '', name: '' },
      inStore: { id: '', name: '' },
    }),
    checks: [refuseWhileOpen(headerReasons('top'))],
    addLines,
    more: ({ rdcDTO, inStore, outStore }) => ({
      inStore: { id: inStore?.id },
      outStore: { id: outStore?.id },
      inShopDTO: { id: rdcDTO?.id },
    }),
  })
  return { title: '新增中心内调拨单', bill, buttons, content: contentOf(bill) }
})
