import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isAtStage, isSubmitted } from '@/bill-common/j4/j4Header'
import { houseOf, orderMoney, type OrderedLine } from '@/bill-common/j4/supplierOrder'
import { openUnless } from '@/bill-common/family'
import { billFamilies } from '@/core/pure/billFamilies'
import { BILL_TYPE, can, isOn, type Header } from './record'

const isClosed = ({ billState }: Header) => billState === 1 || !can('save')

/** After a refusal, only the lines of an order can be corrected. */
const areLinesClosed = (header: Header) => isClosed(header) || isSubmitted(header)

export const directOrderBill = defineJ4Family<Header, OrderedLine, 'directOrderBill'>({
  ...billFamilies.directOrderBill,
  answerKey: 'directOrderBills',
  user: 'path',
  approval: { billType: BILL_TYPE, isOn: () => isOn('sysEnableApproval') },
  isEditable: openUnless<Header>({
    header: (header) => isClosed(header) || !isAtStage(header, '-1', '0'),
    lines: areLinesClosed,
    editor: areLinesClosed,
  }),
  houseOf,
  prepareLine: orderMoney.read,
  figures: orderMoney.figures,
})
