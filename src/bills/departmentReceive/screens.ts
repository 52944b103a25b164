import { billScreen } from '@/bill-common/billScreen'
import { makesCounted } from '@/bill-common/j4/lines/countIntoBill'
import { createSteps } from '@/bill-common/j4/j4Actions'
import { newHeader, ownShop } from '@/bill-common/j4/newHeader'
import { useJ4Bill, useNewJ4Bill } from '@/bill-common/j4/useJ4Bill'
import { actions, checkHeader, sentAtStart } from './actions'
import { contentOf, addLines } from './content'
import { departmentReceive } from './family'
import { presetPeople } from './headerRows'

export const Details = billScreen(() => {
  const { bill, buttons } = useJ4Bill(departmentReceive, actions())
  return { bill, buttons, content: contentOf(bill), maxBtn: 4 }
})

export const Create = billScreen(() => {
  const shopDTO = ownShop()

  const header = {
    ...newHeader(),
    shopDTO,
    departmentDTO: {},
    employeeDTO: {},
    billBom: [],
    autoType: 1,
  }

  const steps = createSteps(departmentReceive, { checks: [checkHeader], addLines, more: sentAtStart })
  const { bill, buttons } = useNewJ4Bill(departmentReceive, header, steps, {
    preset: (begun) => shopDTO.id && presetPeople(begun),
  })
  return {
    title: '新增部门领用单',
    bill,
    buttons,
    content: contentOf(bill, makesCounted(departmentReceive, sentAtStart)),
  }
})
