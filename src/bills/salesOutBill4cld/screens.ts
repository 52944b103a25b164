import { askTo } from '@/bill-common/actions'
import { billScreen } from '@/bill-common/billScreen'
import { newOutBoundHeader } from '@/bill-common/cloud/outBoundHeader'
import { useCloudBill, useNewCloudBill } from '@/bill-common/cloud/useCloudBill'
import { actions, leaving } from './actions'
import { contentOf, addLines } from './content'
import { salesOutBill4cld, INTERVAL, type Header } from './family'

export const Details = billScreen(() => {
  const { bill, buttons } = useCloudBill(salesOutBill4cld, { actions, leaving })
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const { bill, buttons } = useNewCloudBill(salesOutBill4cld, {
    header: () => ({
      ...newOutBoundHeader({ id: '0430_0020_0300', name: '中心外销出库单' }, INTERVAL),
      pickerDTO: {},
      pickerId: '',
      pickerName: '',
      linkDTO: { consigneeNlame: '', consigneePhone: '', consigneeAddress: '' },
    }),
    addLines,
    question: askTo('add'),
    // Without a chosen person, both values are undefined and not sent.
    more: ({ pickerDTO }: Header) => ({ pickerId: pickerDTO?.id, pickerName: pickerDTO?.name }),
  })
  return { title: '新增中心外销出库单', bill, buttons, content: contentOf(bill) }
})
