import { billScreen } from '@/bill-common/billScreen'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { contentOf } from './content'
import { checkBill } from './family'
import { newBillActions, newBillRows, newHeader, takeOwnShop } from './newBill'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(checkBill, actions)
  return { bill, buttons, content: contentOf(bill), maxBtn: 5 }
})

export const Create = billScreen(() => ({
  ...useNewJ4Bill(checkBill, newHeader(), newBillActions, {
    leaving: {},
    preset: takeOwnShop,
  }),
  title: '新增盘点单',
  rows: newBillRows(),
}))
