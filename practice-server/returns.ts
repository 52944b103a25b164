import type { Step } from './bill'
import { asked, commonFilters } from './billFilters'
import { audit } from './billStates'
import { daysAgo } from './clock'
import { centre, stores, warehouses } from './data/organisations'
import { suppliers } from './data/partners'
import { page } from './lookup'
import { issued, pricedLine, received } from './pickLines'
import type { Route } from './route'
import type { Bill, Fields, Line } from './types'
import { newId } from './world'

// Returned goods, and the receipts that they came with.

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/** A line of a stored return. */
export const returned = (code: string, amount: number, more: Fields = {}): Fields =>
  pricedLine(code, amount, issued, { outHouseDTO: kitchen, preDetailId: `received${code}`, ...more })

const free = { giftFlag: true, inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0 }

function receivedLine(billId: string, code: string, amount: number, more: Fields = {}): Line {
  const line = pricedLine(code, amount, received, { inHouseDTO: kitchen, outOrderAmount: amount, ...more })
  const { assistUnit, assistUnitRatio } = line.goodsDTO as Fields
  const assist = { assistUnit, assistUnitAmount: Math.ceil(amount / (Number(assistUnitRatio) || 1)) }
  return {
    additional: assistUnit ? { id: `${billId}more${code}`, ...assist } : null,
    ...{ ...line, id: `${billId}line${code}`, billId },
  }
}

/** Audited receipts. The newer one has goods of two warehouses, a gift, and goods that never arrived. */
const receipts = (): Bill[] =>
  [
    {
      id: 'receipt2',
      sysbillCode: 'RK00000002',
      details: [
        receivedLine('receipt2', '1101', 10),
        receivedLine('receipt2', '2003', 20),
        receivedLine('receipt2', '2101', 4, { inHouseDTO: freezer }),
        receivedLine('receipt2', '1102', 2, free),
        receivedLine('receipt2', '1001', 0),
      ],
    },
    { id: 'receipt1', sysbillCode: 'RK00000001', details: [receivedLine('receipt1', '4001', 3)] },
  ].map((bill, index) => ({
    ...{ ...bill, billState: 1, shopDTO: store, rdcDTO: centre, supplierDTO: suppliers[0] },
    ...{ businessDate: daysAgo(index + 1), detailCount: bill.details.length },
  }))

const filters = { ...commonFilters, billId: () => true }

/** A route that returns the receipts whose lines a return can import. */
export const importable = (resource: string): Route => ({
  server: 'j4',
  path: `/accounts/:shop/${resource}/users/:user`,
  m: 'importBill',
  answer: (call) => ({ storeBills: page(call, receipts().filter(asked(call.body, filters, resource))) }),
})

/**
 * Audits a return. Depending on parameters, the server gives the audited return a new id, or
 * tells the client to close it.
 */
export const auditReturned: Step = {
  ...audit,
  answers: ['id', 'close'],
  change({ world, bill }) {
    if (world.systemParams.storesAuditedAnew) bill.id = newId(world, 'bill')
    if (world.systemParams.closesAudited) bill.close = '1'
  },
}
