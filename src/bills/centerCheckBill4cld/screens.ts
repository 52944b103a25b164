import { billScreen } from '@/bill-common/billScreen'
import { useNewCloudBill } from '@/bill-common/cloud/useCloudBill'
import { checkHeader } from './actions'
import { centerCheckBill4cld } from './family'
import { newBillRows } from './headerRows'
import { newHeader } from './newHeader'
import { readNewBillParams } from './params'

/** Creates a bill without lines: the server lists the goods to count only for stored bills. */
export const Create = billScreen(() => {
  const { bill, buttons } = useNewCloudBill(centerCheckBill4cld, {
    readParams: readNewBillParams,
    header: newHeader,
    checks: [checkHeader],
    more: () => ({ accountDTO: {}, detailAdd: undefined }),
  })
  return { title: '中心盘点单', bill, buttons, rows: newBillRows(bill) }
})
