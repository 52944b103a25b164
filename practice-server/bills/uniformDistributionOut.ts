/*
 * Defines the bill by which the centre ships goods to stores, and offers goods to add to it,
 * either from a list or by bar code. Lines are built with `shippedLine` from the transfers, but
 * warehouses are set per line instead of per bill, so one bill can draw on and fill several. Both
 * lookups pass their lines through `withPlan`, so goods carry the same planned price however they
 * were found.
 */
import { refersTo } from '../billFilters'
import { defineBill } from '../billResource'
import { audit, same } from '../billStates'
import { now } from '../clock'
import { centre, stores, warehouses } from '../data/organisations'
import { linesByBarCode, pickOrFind, round, sumOf } from '../pickLines'
import { isFields, type Route } from '../route'
import { checkStock } from '../stock'
import type { Bill, Fields } from '../types'
import { shippedLine } from './transfers'

const [store, another] = stores
const housesOf = (shopId?: string) => warehouses.filter((house) => house.shopId === shopId)
/**
 * The names rest on the order of the data: the centre's first warehouse is taken for vegetables,
 * its second for frozen goods. Reordering the warehouses would swap them, and the same goes for
 * the store's two below.
 */
const [vegetables, frozen] = housesOf(centre.id)
const [kitchen, freezer] = housesOf(store?.id)

/**
 * Defaults fill in whatever is left out: `between(frozen)` ships from the frozen warehouse to the
 * kitchen.
 */
const between = (outHouseDTO = vegetables, shopHouseDTO = kitchen) => ({ outHouseDTO, shopHouseDTO })

/**
 * The set names each warehouse once, in the order of the lines, however many lines go there.
 */
const namesOf = ({ details }: Bill, field: string) =>
  [...new Set(details.map((line) => isFields(line[field]) && line[field].name))].join('、')

const distributions = defineBill({
  server: 'j4',
  resource: 'distributionOutBills',
  rights: 'distributionOutBill',
  numberPrefix: 'PSCK',
  tells: ['recheck', 'weighing', 'source'],
  preset: { rdcDTO: centre, openSupplement: '0', freight: 0, pieceAmount: 1 },
  todo: { group: '出库管理', code: 'uniformDistributionOut', name: '统配出库单' },
  summary: (bill) => ({
    sumSendMoney: sumOf(bill, 'sendMoneyWithTax'),
    sumAmount: sumOf(bill, 'busUnitOutAmount'),
    inHouseName: namesOf(bill, 'shopHouseDTO'),
  }),
  filters: {
    houseId: refersTo('houseDTO', 'outHouseDTO', 'shopHouseDTO'),
  },
  // `void` makes the callback return nothing instead of the result of `delete`. Costs aren't
  // recomputed here, so lines keep those that came with them.
  complete: (bill) => void delete bill.otherCheck,
  operations: same(['editAndCheck', 'batchCheck'], { ...audit, check: checkStock }),
  // The bills vary in `autoType`, and the last one gathers the special lines: two batches of the
  // same goods, a weighed line, a gift and units other than the default. One line ships 15
  // although 12 were ordered.
  seed: () => [
    {
      inShopDTO: another,
      autoType: 9,
      billEmp: '系统',
      details: [shippedLine('4102', 2, between(), '袋')],
    },
    {
      inShopDTO: another,
      autoType: 6,
      billEmp: '系统',
      details: [shippedLine('1001', 15, { ...between(), outOrderAmount: 12 })],
    },
    {
      inShopDTO: store,
      autoType: 0,
      billEmp: '系统',
      details: [shippedLine('2101', 8, { ...between(frozen, freezer), batchCode: 'PC0103' })],
    },
    {
      inShopDTO: store,
      ...{ autoType: null, weightState: null },
      billEmp: '李强',
      expressFlag: true,
      arriveDate: now(),
      details: [
        shippedLine('1101', 40, { ...between(), outOrderAmount: 40 }),
        shippedLine('5001', 3, between(frozen, freezer), '包'),
        shippedLine('1101', 2, between(vegetables, freezer), '袋'),
        shippedLine('2101', 5, { ...between(frozen, freezer), batchCode: 'PC0103' }),
        shippedLine('2101', 3, { ...between(frozen, freezer), batchCode: 'PC0104' }),
        shippedLine('2001', 4.5, {
          ...between(frozen),
          isWeightSign: true,
          grossWeight: 4.7,
          netWeight: 4.5,
        }),
        shippedLine('1104', 1, {
          ...between(),
          giftFlag: true,
          ...{ sendMoney: 0, sendMoneyWithTax: 0, sendTaxMoney: 0 },
        }),
      ],
    },
  ],
})

export const bills = [distributions]

/** Adds the store's planned price; salt has none, and rice has a tax rate with a decimal, 6.5 %. */
function withPlan(line: Fields): Fields {
  // Price and taxes come from the goods, not from the line, whose own price can be for another
  // unit.
  const { code, price, taxes } = line.goodsDTO as Fields
  // The plan is 10 % above the goods' price: 5 becomes 5.5, while `costPrice` stays 5.
  const plan = { price: round(Number(price) * 1.1), taxes: code === '4102' ? 0.065 : taxes }
  return {
    ...line,
    costPrice: price,
    pricePlanDTO: code === '4003' ? null : { ...plan, unit: line.unitDTO },
  }
}

const offered = '/accounts/:account/users/:user/distributionOutDetails'

export const routes: Route[] = [
  { server: 'j4', path: offered, answer: (call) => ({ billAndDetails: pickOrFind(call).map(withPlan) }) },
  {
    path: `${offered}/barCode/:code`,
    // The code in the path selects the lines, so no other field of the call is read.
    answer: ({ params }) => ({ billAndDetails: linesByBarCode(params.code).map(withPlan) }),
  },
]
