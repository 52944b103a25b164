import { billScreen } from '@/bill-common/billScreen'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { store } from '@/core/state/store'
import { actions } from './actions'
import { addLines } from './addLines'
import { contentOf } from './content'
import { stockApply } from './family'
import { isOn, type Header } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(stockApply, actions())
  return { bill, buttons, content: contentOf(bill), maxBtn: 4 }
})

const DAY = 86_400_000

export const Create = billScreen(() => {
  const { loginerId, loginerName } = store.loginer
  const isPurchaser = isOn('SysStockApplyStockEmpDefault') && loginerName !== '系统管理员'

  const header: Header = {
    ...newHeader(),
    shopDTO: ownShop(['0']),
    arriveDate: Date.now() + DAY,
    businessTypeDTO: {},
    stockEmpDTO: isPurchaser ? { id: loginerId, name: loginerName } : {},
    assignState: 0,
  }
  const { bill, buttons } = useNewJ4Bill(stockApply, header, createSteps(stockApply, { addLines }))
  return { title: '新增采购申请单', bill, buttons, content: contentOf(bill) }
})
