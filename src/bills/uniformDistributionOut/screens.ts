import { say } from '@/bill-common/actions'
import { billScreen } from '@/bill-common/billScreen'
import { savesCount, makesCounted } from '@/bill-common/j4/lines/countIntoBill'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { addLines } from './addLines'
import { contentOf } from './content'
import { uniformDistributionOut } from './family'
import type { Header } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(uniformDistributionOut, actions())
  return { bill, buttons, content: contentOf(bill, savesCount(uniformDistributionOut, say('保存成功'))) }
})

export const Create = billScreen(() => {
  const header: Header = {
    ...newHeader(),
    arriveDate: Date.now(),
    businessTypeDTO: {},
    inShopDTO: {},
    rdcDTO: ownShop(['1']),
    expressFlag: false,
    freight: 0,
    pieceAmount: 1,
  }
  const { bill, buttons } = useNewJ4Bill(
    uniformDistributionOut,
    header,
    createSteps(uniformDistributionOut, { addLines }),
  )
  return {
    title: '新增统配出库单',
    bill,
    buttons,
    content: contentOf(bill, makesCounted(uniformDistributionOut)),
  }
})
