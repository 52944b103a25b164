import { billFamilies } from '@/core/pure/billFamilies'
import { closedByRefusal } from '@/bill-common/j4/j4Header'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { editsOnly, houseOf, roundMoneys } from '@/bill-common/j4/receipts/receipt'
import { money } from './lineMoney'
import { isOn, type Header, type Line } from './record'

export const sendOrder = defineJ4Family<Header, Line, 'shopDirectInBill'>({
  ...billFamilies.sendOrder,
  user: 'path',
  userOf: {
    modify: 'query',
    editAndCheck: 'query',
    unCheck: 'query',
    weighBill: 'both',
    unWeighBill: 'both',
    endWeighBill: 'both',
  },
  approval: { billType: 42, isOn: (): boolean => isOn('sysEnableApproval') },
  isEditable: closedByRefusal('header'),
  houseOf,
  prepareLine: money.remember,
  figures: money.figures,
  sentContent: editsOnly,
  completeLines: roundMoneys,
})
