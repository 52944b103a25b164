import { closedByRefusal } from '@/bill-common/j4/j4Header'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { round } from '@/bill-common/round'
import { billFamilies } from '@/core/pure/billFamilies'
import { store } from '@/core/state/store'
import { figures, moneyFields, readLine } from './figures'
import { BILL_TYPE, houseOf, type Header, type Line } from './record'

/** Requisitions: a store requests goods, which purchasing can reduce and passes on to suppliers. */
export const stockApply = defineJ4Family<Header, Line, 'stockApplyBill'>({
  ...billFamilies.stockApply,
  answerKey: 'stockApplyBills',
  user: 'query',
  userOf: { reCheck: 'path', unReCheck: 'path' },
  readsTwice: true,
  approval: { billType: BILL_TYPE, isOn: () => store.systemParams.stockApplyApproval === 1 },
  isEditable: closedByRefusal('editor'),
  houseOf,
  prepareLine: readLine,
  figures,
  completeLines(lines) {
    for (const line of lines) for (const field of moneyFields) line[field] = round(line[field])
  },
})
