import { closedByRefusal } from '@/bill-common/j4/j4Header'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { houseOf, orderMoney, type OrderedLine } from '@/bill-common/j4/orders/supplierOrder'
import { billFamilies } from '@/core/pure/billFamilies'
import { BILL_TYPE, isOn, type Header } from './record'

export const directOrderBill = defineJ4Family<Header, OrderedLine, 'directOrderBill'>({
  ...billFamilies.directOrderBill,
  answerKey: 'directOrderBills',
  user: 'path',
  approval: { billType: BILL_TYPE, isOn: () => isOn('sysEnableApproval') },
  isEditable: closedByRefusal('header'),
  houseOf,
  prepareLine: orderMoney.read,
  figures: orderMoney.figures,
})
