/*
 * Simulates the bills on which the centre sends goods to a store. Besides its bill state, a bill
 * has a sorting state, which users can set directly and which checking the bill sets to sorted.
 * The definition is kept in `resource` because the stock route needs it to look up bills in the
 * world. Further routes pick or scan goods for new lines.
 */
import { equals, refersTo } from '../billFilters'
import { centreHeader, centreHouses } from '../centreLines'
import { pickSoldGoods, scanSoldGoods, sentLine, store, storeHouses } from '../centreGoods'
import { defineBill } from '../billResource'
import { billStates, same } from '../billStates'
import { billsOf } from '../billStore'
import { daysAgo } from '../clock'
import { named } from '../data/records'
import { list } from '../lookup'
import { sumOf } from '../pickLines'
import type { Call, Route } from '../route'
import type { Bill, Fields } from '../types'

/**
 * Skips the first of the centre's warehouses.
 */
const [, frozen] = centreHouses
const [kitchen, freezer] = storeHouses

const header = {
  ...centreHeader,
  inShopDTO: store,
  businessTypeDTO: named('0430_0020_0100', '中心统配出库单'),
}

/**
 * Shared by the check operations and the first sample, so that checked bills look the same however
 * they arose.
 */
const sorted = { sortingState: '2' }
/**
 * The standard operations are spread below and get their own `change`, which marks the bill as
 * sorted; their other settings stay.
 */
const { editAndCheck, batchCheck } = billStates.cld.operations

const resource = defineBill({
  server: 'cld',
  resource: 'distributionOutBills',
  rights: 'distributionOutBill4cld',
  numberPrefix: 'TPCK',
  preset: { sortingState: '0', createWay: 0, freight: 0, images: [] },
  filters: { sortingState: equals('sortingState'), houseId: refersTo('shopHouseDTO') },
  // Names each sending warehouse once, in order of first appearance: lines from A, A and B give
  // "A，B". This needs an `outHouseDTO` on every line.
  summary: (bill) => ({
    outStores: [...new Set(bill.details.map(({ outHouseDTO }) => (outHouseDTO as Fields).name))].join('，'),
    sumOutMoneyWithTax: sumOf(bill, 'outMoneyWithTax'),
  }),
  operations: {
    editAndCheck: { ...editAndCheck, change: ({ bill }) => void Object.assign(bill, sorted) },
    batchCheck: { ...batchCheck, change: ({ bill }) => void Object.assign(bill, sorted) },
    ...same(['updateSortingState', 'batchUpdateSortingState'], {
      from: { billStateFlag: ['4', '1', '2'] },
      message: '分拣成功',
      // The allowed states leave out '3', the state of the first sample.
      change({ bill, fields }) {
        bill.sortingState = fields.sortingState
      },
    }),
  },
  // The second bill has the same goods in two batches, 6 from P1 and 4 from P2, to show lines that
  // differ by batch.
  seed: () => [
    {
      ...header,
      businessDate: daysAgo(4),
      billStateFlag: '3',
      ...sorted,
      details: [sentLine('3003', 5, { outHouseDTO: frozen, shopHouseDTO: freezer })],
    },
    {
      ...header,
      businessDate: daysAgo(2),
      createWay: 1,
      details: [
        sentLine('1002', 6, { shopHouseDTO: kitchen, batchCode: 'P1', shouldDeliverAmount: 6 }),
        sentLine('1002', 4, { shopHouseDTO: kitchen, batchCode: 'P2', shouldDeliverAmount: 4 }),
        sentLine('2103', 80, { outHouseDTO: frozen, shopHouseDTO: freezer }),
      ],
    },
    {
      ...header,
      details: [
        sentLine('1101', 20, { shopHouseDTO: kitchen }),
        sentLine('3003', 8, { outHouseDTO: frozen, shopHouseDTO: freezer }),
      ],
    },
  ],
})

export const bills = [resource]

/** Returns 100 base units in stock for every line but the last, whose stock is unknown. */
function stockOf({ world, params }: Call): Fields[] {
  const bill = billsOf(world, resource).find(({ id }: Bill) => id === params.bill)
  // A bill with three lines gives two entries. An unknown bill, or one with a single line, gives
  // an empty list.
  return (bill?.details.slice(0, -1) ?? []).map(({ id }) => ({ dtid: id, mainAmount: 100 }))
}

const user = '/accounts/:account/users/:user'

export const routes: Route[] = [
  list(`${user}/outHouse`, 'shops', centreHouses),
  { server: 'cld', path: `${user}/distributionOutDetails`, answer: pickSoldGoods },
  { path: `${user}/distributionOutDetails/scancode`, answer: scanSoldGoods },
  { path: '/users/:user/common/balance/amount/:bill', answer: stockOf },
]
