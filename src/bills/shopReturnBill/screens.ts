import { billScreen } from '@/bill-common/billScreen'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { addLines } from './addLines'
import { contentOf } from './content'
import { shopReturnBill } from './family'
import type { Header } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(shopReturnBill, actions())
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const header: Header = {
    ...newHeader(),
    shopDTO: ownShop(['0', '1']),
    businessTypeDTO: {},
    supplierDTO: {},
    stockEmpDTO: {},
    stockType: 0,
    assignState: 0,
  }
  const { bill, buttons } = useNewJ4Bill(shopReturnBill, header, createSteps(shopReturnBill, { addLines }))
  return { title: '新增采购退货单', bill, buttons, content: contentOf(bill) }
})
