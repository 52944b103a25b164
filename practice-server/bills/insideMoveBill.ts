/*
 * Defines the bills that move goods between warehouses of one store, with two example bills, and
 * the extra routes for their detail lines. Clients send lines without prices, so `priceLines` is
 * handed over as the `complete` step and fills in the money fields that `summary` adds up. The
 * routes offer goods to pick, break bills of materials and dishes down through `explode`, and tell
 * which side of a move the user manages.
 */
import { defineBill } from '../billResource'
import { stores, warehouses } from '../data/organisations'
import { businessTypes } from '../data/terms'
import { explode } from '../materials'
import { pickLines, pricedLine, received, sumOf } from '../pickLines'
import type { Call, Route } from '../route'
import type { Bill, Fields } from '../types'

/**
 * Warehouses are taken by position, so reordering the data changes which ones the examples and
 * `managed` refer to.
 */
const [store] = stores
const [kitchen, freezer, dry] = warehouses.filter(({ shopId }) => shopId === store?.id)

/** The client sends no prices: the cost follows from the stock. */
function priceLines({ details }: Bill): void {
  for (const line of details) {
    // A line with a non-zero price is left alone; a missing price, 0 or text that is no number is
    // worked out again.
    if (Number(line.price)) continue
    const unit = (line.unitDTO as Fields).name as string
    const priced = pricedLine(
      (line.goodsDTO as Fields).code as string,
      Number(line.busUnitInAmount),
      received,
      {},
      unit,
    )
    const { price, taxPrice, tax, inMoney, inMoneyWithTax, taxInMoney } = priced
    // Copying just the money fields keeps the line's own id, goods and amount as the client sent
    // them.
    Object.assign(line, { price, taxPrice, tax, inMoney, inMoneyWithTax, taxInMoney })
  }
}

const header = {
  shopDTO: store,
  outHouseDTO: kitchen,
  inHouseDTO: freezer,
  insideMoveType: '0',
  businessTypeDTO: businessTypes[0],
  billEmp: '王芳',
  billMemo: '',
}

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'insideMoveBill',
    rights: 'insideMoveBill',
    numberPrefix: 'NBDB',
    tells: ['recheck', 'weighing', 'approval', 'source'],
    approval: 'insideMoveBill',
    todo: { group: '库存管理', code: 'insideMoveBill', name: '内部调拨单' },
    morePaths: { create: '/:in/:out', save: '/users/:user/:in/:out/:bill' },
    complete: priceLines,
    summary: (bill) => ({
      sumOutMoney: sumOf(bill, 'inMoney'),
      sumTaxOutMoney: sumOf(bill, 'inMoneyWithTax'),
      sumAmount: sumOf(bill, 'busUnitInAmount'),
    }),
    seed: () => [
      { ...header, billState: 1, details: [pricedLine('2102', 10, received)] },
      {
        ...header,
        progress: null,
        details: [pricedLine('4001', 24, received), pricedLine('1101', 30, received)],
      },
    ],
  }),
]

const user = '/accounts/:account/users/:user'

/**
 * Whether the user manages the receiving or the sending warehouse, by "receiving,sending";
 * both for pairs not listed.
 */
const managed: Partial<Record<string, string>> = {
  [`${dry?.id},${freezer?.id}`]: '0',
  [`${dry?.id},${kitchen?.id}`]: '1',
  [`${kitchen?.id},${dry?.id}`]: '2',
}

const explodeInto = (chosen: string, held: string, amount: string) => (call: Call) =>
  explode(call, { chosen, held, amount, house: {}, fields: received })

const details = `${user}/insideMoveBillDetails`

export const routes: Route[] = [
  {
    path: details,
    m: 'getGoodsForInshop',
    answer: (call) => ({ billAndDetails: pickLines(call, { busUnitInAmount: 0 }, 'goodsSmallTypeId') }),
  },
  { path: details, m: 'inSideMoveBillBom', answer: explodeInto('bom', 'billBom', 'bomAmount') },
  { path: details, m: 'breakBillFood', answer: explodeInto('food', 'billFood', 'foodAmount') },
  {
    path: `${user}/houses`,
    m: 'selHouseManagedStatus',
    // The order of the pair matters: dry then kitchen gives '1', kitchen then dry gives '2'. A
    // missing `houseIds` falls back to '3'.
    answer: ({ query }) => ({ shops: [{ pinYin: managed[query.houseIds ?? ''] ?? '3' }] }),
  },
]
