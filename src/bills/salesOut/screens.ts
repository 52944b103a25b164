import { say } from '@/bill-common/actions'
import { billScreen } from '@/bill-common/billScreen'
import { savesCount, makesCounted } from '@/bill-common/j4/lines/countIntoBill'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { addLines } from './addLines'
import { contentOf } from './content'
import { salesOut } from './family'
import type { Header } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(salesOut, actions())
  return { bill, buttons, content: contentOf(bill, savesCount(salesOut, say('保存成功'))) }
})

export const Create = billScreen(() => {
  const header: Header = {
    ...newHeader(),
    autoType: 1,
    stockType: 3,
    arriveDate: Date.now(),
    // Only stores and distribution centres sell.
    shopDTO: ownShop(['0', '1']),
    houseDTO: {},
    customerDTO: {},
    businessTypeDTO: {},
    expressFlag: false,
  }
  const { bill, buttons } = useNewJ4Bill(salesOut, header, createSteps(salesOut, { addLines }))
  return { title: '新增外销出库单', bill, buttons, content: contentOf(bill, makesCounted(salesOut)) }
})
