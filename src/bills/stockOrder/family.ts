import { openUnless } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isSubmitted, storedClosedTo } from '@/bill-common/j4/j4Header'
import { orderMoney } from '@/bill-common/j4/supplierOrder'
import { billFamilies } from '@/core/pure/billFamilies'
import { BILL_TYPE, can, houseOf, isOn, type Header, type Line } from './record'

/** True if the order awaits the user's approval and the server lets him correct its lines. */
export const isOpenToApprover = ({ progress, viewState }: Header): boolean =>
  isOn('sysEnableApproval') && isOn('sysSubmitApprovalCanEdit') && Number(progress) > 0 && viewState === '1'

const isClosed = storedClosedTo(can)

const areLinesClosed = (header: Header) =>
  isClosed(header) || header.stockType === 2 || (isSubmitted(header) && !isOpenToApprover(header))

export const stockOrder = defineJ4Family<Header, Line, 'stockOrderBill'>({
  ...billFamilies.stockOrder,
  answerKey: 'stockOrderBills',
  user: 'both',
  userOf: { read: 'path', createPlanByOrder: 'query' },
  approval: { billType: BILL_TYPE, isOn: () => isOn('sysEnableApproval') },
  isEditable: openUnless<Header>({
    header: (header) => isClosed(header) || isSubmitted(header),
    lines: areLinesClosed,
    editor: areLinesClosed,
  }),
  houseOf,
  prepareLine: orderMoney.read,
  figures: orderMoney.figures,
})
