/*
 * Serves the centre's purchase orders on the `cld` server. An order's course depends on two fields
 * together: `billStateFlag` for the audit and `ediSendState` for the exchange with the supplier.
 * `sendBill` takes an audited order from EDI state '2' to '3', and in '3' the audit can't be
 * undone through `examineBackBill`. The shared `afterAudit` operations are spread first, so the
 * ones written here win if a name is the same.
 */
import { madeByHand } from '../billFilters'
import { centreHeader, centreHouses, centreLine, users } from '../centreLines'
import { defineBill } from '../billResource'
import { afterAudit } from '../billStates'
import { daysAgo } from '../clock'
import { stores } from '../data/organisations'
import { suppliers } from '../data/partners'
import { named } from '../data/records'
import { page } from '../lookup'
import { pickFlatGoods, sumOf } from '../pickLines'
import type { Route } from '../route'
import type { Fields } from '../types'

const [vegetables, frozen] = centreHouses

const header = {
  ...centreHeader,
  businessTypeDTO: named('0450_0030_0600', '中心采购订货单'),
}

export const bills = [
  defineBill({
    server: 'cld',
    resource: 'stockOrderBill',
    rights: 'stockOrderBill4cld',
    numberPrefix: 'ZXDH',
    preset: { billReState: 0, createWay: 3, ediSendState: '2' },
    filters: {
      // '0' stands for no restriction and keeps every bill. Other values must equal the state
      // exactly, so '2' finds the bills that still have the preset.
      billSendState: (bill, value) => value === '0' || bill.ediSendState === value,
      sourceId: madeByHand(3),
    },
    operations: {
      ...afterAudit(0, 1),
      examineBackBill: {
        // Every EDI state except "on its way to the supplier" (3).
        from: { billStateFlag: '3', billReState: 0, ediSendState: ['1', '2', '4', '5', '6', '7'] },
        set: { billStateFlag: '4' },
      },
      sendBill: { from: { billStateFlag: '3', ediSendState: '2' }, set: { ediSendState: '3' } },
    },
    complete(bill) {
      // The flag is looked up by id in the supplier list, not taken from the bill's own copy.
      // Without a supplier or a match it is undefined, but `hsmSupplierDTO` is still an object, so
      // its fields can be read.
      const supplier = suppliers.find(({ id }) => id === (bill.supplierDTO as Fields | undefined)?.id)
      bill.hsmSupplierDTO = { editTaxesFlag: supplier?.editTaxesFlag }
    },
    summary: (bill) => ({ sumTaxInMoney: sumOf(bill, 'inMoneyWithTax') }),
    // The first bill is audited and in EDI state '6': `sendBill` doesn't accept it, whereas its
    // EDI state is among those that `examineBackBill` allows. The second has `createWay` 1 instead
    // of the preset 3, the number used by the `sourceId` filter.
    seed: () => [
      {
        ...header,
        supplierDTO: suppliers[2],
        businessDate: daysAgo(20),
        arriveDate: daysAgo(19),
        billStateFlag: '3',
        ediSendState: '6',
        history: '1',
        details: [centreLine('3003', 40, frozen)],
      },
      {
        ...header,
        supplierDTO: suppliers[0],
        shopDTO: stores[0],
        businessDate: daysAgo(4),
        arriveDate: null,
        createWay: 1,
        details: [centreLine('1101', 30, vegetables, { parentAmount: 30 })],
      },
      {
        ...header,
        supplierDTO: suppliers[1],
        businessDate: daysAgo(1),
        arriveDate: daysAgo(0),
        details: [centreLine('2102', 60, frozen), centreLine('2103', 80)],
      },
    ],
  }),
]

const resource = '/accounts/:account/stockOrderBill/users/:user'

export const routes: Route[] = [
  {
    path: `${resource}/centerPurchaseDetails`,
    // This picker gives the specification and sign as `spec` and `sign`. The longer names are
    // taken out of the row, so they don't appear beside the new ones.
    answer: (call) =>
      pickFlatGoods(call).map(({ goodsSpec: spec, goodsSign: sign, ...row }) => ({
        ...row,
        spec,
        sign,
        canChangePriceFlag: true,
      })),
  },
  { path: `${resource}/centerPurchaseUsers`, answer: (call) => page(call, users) },
]
