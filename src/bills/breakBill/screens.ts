import { watch } from 'vue'
import { billScreen } from '@/bill-common/billScreen'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions } from './actions'
import { addLines } from './addLines'
import { contentOf } from './content'
import { breakBill } from './family'
import type { Header } from './record'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(breakBill, actions())
  // Once all scanned goods are deleted, the report accepts other goods again.
  watch(
    () => bill.header.autoType === 3 && !bill.hasLines(),
    (isEmptied) => {
      if (isEmptied) bill.header.autoType = 1
    },
  )
  return { bill, buttons, content: contentOf(bill) }
})

export const Create = billScreen(() => {
  const header: Header = {
    ...newHeader(),
    businessTypeDTO: {},
    shopDTO: ownShop(),
    autoType: 1,
    reckonBreak: '0',
    billBom: [],
    billFood: [],
  }
  const { bill, buttons } = useNewJ4Bill(breakBill, header, createSteps(breakBill, { addLines }))
  return { title: '新增报损单', bill, buttons, content: contentOf(bill) }
})
