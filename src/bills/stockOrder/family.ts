import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isAtStage, isOpen, isSubmitted } from '@/bill-common/j4/j4Header'
import { orderMoney } from '@/bill-common/j4/orders/supplierOrder'
import { billFamilies } from '@/core/pure/billFamilies'
import { BILL_TYPE, houseOf, isOn, type Header, type Line } from './record'

/** True if the order awaits the user's approval and the server lets him correct its lines. */
export const isOpenToApprover = ({ progress, viewState }: Header): boolean =>
  isOn('sysEnableApproval') && isOn('sysSubmitApprovalCanEdit') && Number(progress) > 0 && viewState === '1'

export const stockOrder = defineJ4Family<Header, Line, 'stockOrderBill'>({
  ...billFamilies.stockOrder,
  answerKey: 'stockOrderBills',
  user: 'both',
  userOf: { read: 'path', createPlanByOrder: 'query' },
  approval: { billType: BILL_TYPE, isOn: () => isOn('sysEnableApproval') },
  isStorable: (header) => isOpen(header) && (isAtStage(header, '-3', '-1', '0') || isOpenToApprover(header)),
  isEditable: (header, part) => (part === 'header' ? !isSubmitted(header) : header.stockType !== 2),
  houseOf,
  prepareLine: orderMoney.read,
  figures: orderMoney.figures,
})
