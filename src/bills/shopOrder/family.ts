import { openUnless } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { isAtStage, isSubmitted } from '@/bill-common/j4/j4Header'
import { billFamilies } from '@/core/pure/billFamilies'
import { store } from '@/core/state/store'
import { readLine } from './figures'
import { BILL_TYPE, can, houseOf, isOn, type OrderHeader, type OrderLine } from './record'

/** Whoever may add an order fills it in, also without the right to save stored ones. */
const isClosed = ({ id, billState }: OrderHeader) => Boolean(id) && (billState === 1 || !can('save'))

const isTaken = (header: OrderHeader) => isClosed(header) || isSubmitted(header)

/** A store orders for each of its warehouses what the ordering plan allows. */
export const storeOrder = defineJ4Family<OrderHeader, OrderLine>({
  ...billFamilies.shopOrder,
  rights: 'shopOrderBill',
  resource: 'shoporders',
  answerKey: 'shopOrderBills',
  user: 'query',
  readsTwice: true,
  approval: { billType: BILL_TYPE, isOn: () => store.systemParams.shopOrderApproval === 1 },
  isEditable: openUnless<OrderHeader>({
    header: isTaken,
    lines: isTaken,
    // A refused order is changed in its header and in the amounts of its lines alone.
    editor: (header) => isClosed(header) || (Boolean(header.id) && !isAtStage(header, '-1', '0')),
  }),
  houseOf,
  prepareLine: readLine,
  sentFields: () => (isOn('sysOrderGoodsAttachPlan') ? {} : { attachFlag: undefined }),
})
