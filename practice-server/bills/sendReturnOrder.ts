/*
 * Defines the bills that return directly delivered goods to a supplier, with two example bills.
 * Its routes come from `importable` and from a lookup that reads the lines of the stored
 * deliveries, so a return can be filled from what was received. That lookup works on the bills
 * exported by the delivery module.
 */
import { equals } from '../billFilters'
import { defineBill } from '../billResource'
import { same } from '../billStates'
import { billsOf } from '../billStore'
import { stores } from '../data/organisations'
import { suppliers } from '../data/partners'
import { businessTypes } from '../data/terms'
import { sumOf } from '../pickLines'
import { auditReturned, importable, returned } from '../returns'
import type { Route } from '../route'
import { bills as deliveries } from './sendOrder'

const [store] = stores
const header = {
  shopDTO: store,
  supplierDTO: suppliers[0],
  businessTypeDTO: businessTypes[0],
  billEmp: '王芳',
}

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'directrtnbills',
    rights: 'shopDirectRtnBill',
    numberPrefix: 'ZSTH',
    preset: { ediSendState: 0 },
    todo: { group: '入库管理', code: 'sendReturnOrder', name: '直送退货单' },
    // Goods go back out here, so the outgoing money is summed, unlike for the deliveries.
    summary: (bill) => ({ taxMoney: sumOf(bill, 'outMoneyWithTax') }),
    filters: { billSendState: equals('ediSendState') },
    operations: same(['editAndCheck', 'batchCheck'], auditReturned),
    seed: () => [
      { ...header, ediSendState: 9, details: [returned('1002', 2)] },
      { ...header, details: [returned('1101', 5), returned('2001', 3)] },
    ],
  }),
]

export const routes: Route[] = [
  importable('directrtnbills'),
  {
    path: '/accounts/:shop/directindetails/bill/:bill/users/:user',
    // The body is an array of line ids. The first filter picks the delivery by bill id; after the
    // lines are unfolded, `id` means the line's id, so the second filter keeps the chosen lines.
    // `billId` records where each came from. An unknown bill gives an empty list.
    answer: ({ world, params, body }) => ({
      billAndDetails: deliveries
        .flatMap((resource) => billsOf(world, resource))
        .filter(({ id }) => id === params.bill)
        .flatMap(({ id, details }) => details.map((line) => ({ ...line, billId: id })))
        .filter(({ id }) => (body as string[]).includes(id)),
    }),
  },
]
