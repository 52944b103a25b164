/*
 * Serves orders that a supplier delivers to a store by way of the centre, plus the goods picker
 * for them. Seed lines go through `passed`, which prices a line once and copies the result into
 * the cost fields. Picked goods take another path: `pickLines` finds them and `planned` attaches
 * the supplier's price plan. The EDI filters and operations come from the shared `ediStates`.
 */
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { centre, stores, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { businessTypes } from '../data/terms'
import { billLine, pickLines, pricedLine, round } from '../pickLines'
import type { Route } from '../route'
import { ediStates, ordered } from '../supplierOrders'
import type { Fields } from '../types'

const [store, another] = stores
const housesOf = (shopId?: string) => warehouses.filter((house) => house.shopId === shopId)
/**
 * Both destructurings rely on the order of `warehouses`: the first two houses of the centre, then
 * the first two of the store.
 */
const [vegetables, frozen] = housesOf(centre.id)
const [kitchen, freezer] = housesOf(store?.id)

/** A line that the centre passes on without a margin: its cost is the price for the store. */
function passed(
  code: string,
  amount: number,
  more: Fields = {},
  outHouseDTO = vegetables,
  houseDTO = kitchen,
): Fields {
  // `more` is spread last, after the costs were copied from `line`. The gift line for '1001'
  // therefore has zero `money` but still carries its full cost in `noTaxCostMoney`.
  const line = pricedLine(code, amount, ordered, { outHouseDTO, houseDTO })
  return {
    ...line,
    taxes: line.tax,
    costPrice: line.price,
    costTaxPrice: line.taxPrice,
    costTaxes: line.tax,
    noTaxCostMoney: line.money,
    costMoneyWithTax: line.moneyWithTax,
    costTaxMoney: line.taxMoney,
    ...more,
  }
}

const header = {
  rdcDTO: centre,
  shopDTO: store,
  supplierDTO: suppliers[0],
  businessTypeDTO: businessTypes[0],
  billEmp: '李强',
  arriveDate: daysAgo(-1),
}

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'shopstraigHtOrderbills',
    rights: 'shopStraightOrderBill',
    answerKey: 'stockOrderBills',
    numberPrefix: 'ZTDH',
    tells: ['weighing', 'source'],
    preset: { ediInteractionFlag: '0', openSupplement: '0', expressFlag: false },
    todo: { group: '订货管理', code: 'shopStraightOrderBill', name: '直通订货单' },
    ...ediStates,
    // `void` drops the boolean that `delete` gives, so the callback returns nothing.
    complete: (bill) => void delete bill.otherCheck,
    seed: () => [
      { ...header, autoType: 0, billEmp: '系统', details: [passed('1102', 6)] },
      { ...header, shopDTO: another, expressFlag: true, arriveDate: null, details: [passed('1103', 12)] },
      {
        ...header,
        details: [
          passed('2101', 10, { assistUnit: '只', assistUnitAmount: 8 }, frozen, freezer),
          passed('1101', 30),
          passed('3001', 4, {}, frozen, freezer),
          passed('1104', 5, {}, frozen),
          passed('1001', 2, { giftFlag: true, money: 0, moneyWithTax: 0, taxMoney: 0 }),
        ],
      },
    ],
  }),
]

/** Adds the supplier's planned price: for potatoes by the bag, for tomatoes by the box, for onions none. */
function planned(row: Fields): Fields {
  // `code` is taken out so that it can be compared, and is put back into `goodsDTO` in the result.
  const { code, ...goods } = row.goodsDTO as Fields
  const line: Fields = { ...row, taxes: row.tax }
  if (code === '1103') return line
  const isByBag = code === '1101'
  // Potatoes and tomatoes are priced again in their larger unit, while other goods keep the row's
  // own unit and prices.
  const priced = isByBag ? billLine('1101', {}, '袋') : code === '1104' ? billLine('1104', {}, '箱') : row
  // The plan is 10% above the price of the chosen unit: a bag at 50 gives a `price` of 55.
  // `stockPrice` and `stockPriceWithTax` stay those of the picked row, so for bags and boxes they
  // refer to a different unit than `price`.
  const pricePlanDTO = {
    getPriceWay: code === '1104' ? 0 : 1,
    taxes: priced.tax,
    price: round(Number(priced.price) * 1.1),
    priceWithTax: round(Number(priced.taxPrice) * 1.1),
    unit: priced.unitDTO,
    stockTax: priced.tax,
    stockPrice: row.price,
    stockPriceWithTax: row.taxPrice,
  }
  return { ...line, goodsDTO: { ...goods, code, barCodeFlag: isByBag ? '0' : '1' }, pricePlanDTO }
}

export const routes: Route[] = [
  {
    path: '/accounts/:account/users/:user/goods',
    m: 'getListByKeyword4ShopStraight',
    answer: (call) => ({ stockOrderBillDetails: pickLines(call).map(planned) }),
  },
]
