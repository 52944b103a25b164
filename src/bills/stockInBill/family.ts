import { billFamilies } from '@/core/pure/billFamilies'
import { storeFreight } from '@/bill-common/j4/receipts/freight'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { closedByRefusal } from '@/bill-common/j4/j4Header'
import { $qySysAuth } from '@/core/state/auth'
import { money, readLine } from './lineMoney'
import { BILL_TYPE, houseOf, type Header, type Line } from './record'

/** Purchase receipts: goods that a store or a distribution centre receives from a supplier. */
export const stockInBill = defineJ4Family<Header, Line, 'shopStockInBill'>({
  ...billFamilies.stockInBill,
  user: 'path',
  userOf: { editAndCheck: 'both', weighBill: 'both', unWeighBill: 'both', endWeighBill: 'both' },
  approval: { billType: BILL_TYPE, isOn: () => $qySysAuth('shopStockInBill.sysEnableApproval') },
  isEditable: closedByRefusal('editor'),
  houseOf,
  prepareLine: readLine,
  figures: money.figures,
  completeLines: (lines) => lines.forEach(storeFreight),
})
