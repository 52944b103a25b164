import { billScreen } from '@/bill-common/billScreen'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { $qySysAuth } from '@/core/state/auth'
import { actions } from './actions'
import { addLines } from './addLines'
import { contentOf } from './content'
import { stockOrder } from './family'
import type { Header } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(stockOrder, actions())
  return { bill, buttons, content: contentOf(bill), maxBtn: 4 }
})

const DAY = 86_400_000

export const Create = billScreen(() => {
  const header: Header = {
    ...newHeader(),
    shopDTO: ownShop(['0', '1']),
    arriveDate: $qySysAuth('shopOrderBill.sysArriveDateNull') ? undefined : Date.now() + DAY,
    businessTypeDTO: {},
    supplierDTO: {},
    stockEmpDTO: {},
    stockType: 0,
    assignState: 0,
  }
  const { bill, buttons } = useNewJ4Bill(stockOrder, header, createSteps(stockOrder, { addLines }))
  return { title: '新增采购订货单', bill, buttons, content: contentOf(bill) }
})
