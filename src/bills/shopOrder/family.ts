import { closedByRefusal } from '@/bill-common/j4/j4Header'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { usualKey } from '@/bill-common/lines'
import { billFamilies } from '@/core/pure/billFamilies'
import { store } from '@/core/state/store'
import { figures, readLine } from './figures'
import { BILL_TYPE, houseOf, isOn, type Header, type Line } from './record'

/** Store orders: goods by warehouse, within the limits of an ordering plan. */
export const shopOrder = defineJ4Family<Header, Line, 'shopOrderBill'>({
  ...billFamilies.shopOrder,
  answerKey: 'shopOrderBills',
  user: 'query',
  userOf: { getStoreAmount: 'none' },
  readsTwice: true,
  approval: { billType: BILL_TYPE, isOn: () => store.systemParams.shopOrderApproval === 1 },
  isEditable: closedByRefusal('editor'),
  houseOf,
  // Attached goods may have been ordered by hand as well, on a line of their own.
  lineKey: (line) => JSON.stringify([usualKey(line, houseOf(line)), line.attachGoods?.id]),
  prepareLine: readLine,
  figures,
  sentFields: () => (isOn('sysOrderGoodsAttachPlan') ? {} : { attachFlag: undefined }),
})
