import { billScreen } from '@/bill-common/billScreen'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { addLines } from './addLines'
import { contentOf } from './content'
import { shopOrder } from './family'
import { presetPlan } from './headerRows'
import { isOn, type Header } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(shopOrder, actions())
  return { bill, buttons, content: contentOf(bill), maxBtn: 4 }
})

const DAY = 86_400_000

export const Create = billScreen(() => {
  const header: Header = {
    ...newHeader(),
    shopDTO: ownShop(['0']),
    arriveDate: isOn('sysArriveDateNull') ? '' : Date.now() + DAY,
    businessTypeDTO: {},
    orderGoodsPlanDTO: {},
    urgentFlag: false,
    attachFlag: '0',
    openSupplement: '0',
    assignState: 0,
  }
  const { bill, buttons } = useNewJ4Bill(shopOrder, header, createSteps(shopOrder, { addLines }), {
    preset: presetPlan,
  })
  return { title: '新增门店订货单', bill, buttons, content: contentOf(bill) }
})
