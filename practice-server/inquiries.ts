/*
 * Supplies what sets inquiry bills apart: their state fields, operations, derived fields and
 * supplier quotes. Each operation pairs the state it starts from with the fields it sets. An audit
 * moves `planState` from 0 to 1, after which the recheck switches `reChecked` on and off.
 */
import type { BillResource, Operation } from './bill'
import { equals } from './billFilters'
import { audit } from './billStates'
import { suppliers } from './data/partners'
import { round } from './pickLines'
import { isFields } from './route'
import type { Bill, Fields } from './types'

/** State names and filters of quotations and comparisons, which differ from other bills. */
export const inquiryStates = {
  stateNames: { billState: 'planState', billReState: 'reChecked' },
  preset: { reChecked: false, ediInteractionFlag: '0', businessTypeDTO: {}, memo: '' },
  filters: {
    ediInteractionFlag: equals('ediInteractionFlag'),
  } satisfies BillResource['filters'],
}

/**
 * Audited, with `reChecked` still false. Both `unCheck` and the recheck start here, so a rechecked
 * bill has to pass through `unRecheck` before its audit can be undone.
 */
const rechecked: Fields = { planState: 1, reChecked: false }

/**
 * The two arguments become operation names, so callers can choose their own.
 */
export const inquiryOperations = (recheck: string, unRecheck: string): Record<string, Operation> => ({
  unCheck: { from: rechecked, set: { planState: 0 } },
  [recheck]: { from: rechecked, set: { reChecked: true } },
  [unRecheck]: { from: { reChecked: true }, set: { reChecked: false } },
  ...Object.fromEntries(
    ['editAndCheck', 'batchCheck'].map((m) => [
      m,
      { ...audit, from: { planState: 0 }, set: { planState: 1 } } satisfies Operation,
    ]),
  ),
})

/**
 * Changes the bill in place; `sumCount` is the number of lines, not a sum of amounts.
 */
export function completeInquiry(bill: Bill): void {
  Object.assign(bill, {
    code: bill.sysbillCode,
    sumCount: bill.details.length,
    ediInteractionFlag: String(bill.ediInteractionFlag),
    progress: String(bill.progress),
    employeeDTO: { name: bill.billEmp },
    createDate: bill.billDate,
  })
}

/** A supplier's quote for one unit; `price` includes tax. */
export function quoteOf(supplierId: string, price: number, taxes = 0.13): Fields {
  const { id, name } = suppliers.find((known) => known.id === supplierId) ?? {}
  // A price of 11.3 with 0.13 tax gives 11.3 / 1.13 = 10. An unknown supplier leaves `id` and
  // `name` undefined.
  return { supplier: { id, name }, price, taxes, noTaxPrice: round(price / (1 + taxes)) }
}

/**
 * Returns the quotes for some goods, the lowest quote, and the quote of the supplier with the lowest total.
 */
export function quotes(seller: Fields[], cheapest?: string): Fields {
  const priced = seller.filter(({ price }) => Number(price) > 0)
  // `filter` has made a new array, so sorting leaves the order of `seller` alone. Without any
  // positive price, `minSeller` is undefined.
  const [minSeller] = priced.sort((one, other) => Number(one.price) - Number(other.price))
  const isCheapest = ({ supplier }: Fields) => isFields(supplier) && supplier.id === cheapest
  return { seller, minSeller, sumMinSeller: seller.find(isCheapest) }
}
