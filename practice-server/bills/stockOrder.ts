/*
 * Serves a store's purchase orders to suppliers. `order` builds priced lines for the seed bills
 * and for goods taken from order plans, while goods picked by hand go through `planned`, which
 * moves their prices into a price plan. `createPlanByOrder` stores a plan in the world that
 * `linesOfPlans` can read later. State changes such as mailing are given as data: a required
 * `from` state, sometimes a `set`, and a message.
 */
import { equals } from '../billFilters'
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { copySilently } from '../billStates'
import { stores, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { buyers } from '../data/people'
import { businessTypes } from '../data/terms'
import { addPlan, linesOfPlans } from '../orderPlans'
import { billLine, pickLines, pricedLine, sumOf } from '../pickLines'
import type { Route } from '../route'
import { ediStates, ordered } from '../supplierOrders'
import type { Fields } from '../types'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/**
 * `more` is spread last, so a caller can replace the kitchen or the purchase amount, as the
 * freezer line in the seed does.
 */
const order = (code: string, amount: number, more: Fields = {}) =>
  pricedLine(code, amount, ordered, { houseDTO: kitchen, purchaseAmount: amount, ...more })

const header = {
  shopDTO: store,
  supplierDTO: suppliers[0],
  businessTypeDTO: businessTypes[0],
  stockEmpDTO: buyers[0],
  billEmp: '王芳',
  arriveDate: daysAgo(-1),
}

/**
 * A gift is meant to cost nothing and doesn't count. The test needs a real 0, so a line whose
 * `money` is missing isn't free either.
 */
const isFree = ({ money, giftFlag }: Fields) => money === 0 && !giftFlag

/**
 * The filters and operations of `ediStates` are merged one by one. Spreading the whole object
 * would not work here, because the bill's own `filters` and `operations` keys would replace those
 * in it.
 */
export const bills = [
  defineBill({
    server: 'j4',
    resource: 'stockOrder',
    rights: 'stockOrderBill',
    answerKey: 'stockOrderBills',
    numberPrefix: 'CGDH',
    tells: ['approval'],
    approval: 'stockOrderBill',
    editedInApproval: 'stockOrderBill.sysSubmitApprovalCanEdit',
    preset: { stockType: 0, ediInteractionFlag: '0', checkBackFlag: '1' },
    todo: { group: '订货管理', code: 'stockOrderBill', name: '采购订货单' },
    filters: { ...ediStates.filters, stockType: equals('stockType') },
    operations: {
      ...ediStates.operations,
      copy: copySilently,
      createPlanByOrder({ bill, body, world }) {
        addPlan(world, String((bill.shopDTO as Fields).id), String((body as Fields).houseName))
        return { message: '保存成功' }
      },
      // Gives the codes of the chosen bills that have at least one line without a price, or an
      // empty list. It only reads the bills.
      getBill4MoneyIsZero: ({ bills: chosen }) =>
        chosen.filter(({ details }) => details.some(isFree)).map(({ sysbillCode }) => sysbillCode),
      sendBillToSupplierMail: { from: { billState: 1 }, message: '发送成功' },
      batchSendBillToSupplierMail: { from: { billState: 1 }, message: '发送成功' },
      pushTolvaData: { from: { billState: 1 }, set: { checkBackFlag: '0' }, message: '推送成功' },
    },
    summary: (bill) => ({
      money: sumOf(bill, 'money'),
      taxMoney: sumOf(bill, 'moneyWithTax'),
      sumAmount: sumOf(bill, 'busUnitAmount'),
      houseName: (bill.details[0]?.houseDTO as Fields | undefined)?.name,
    }),
    seed: () => [
      { ...header, stockType: 1, fatherId: 'request1', details: [order('2102', 20, { noTaxCostMoney: 0 })] },
      { ...header, billState: 1, arriveDate: null, details: [order('1101', 40)] },
      {
        ...header,
        details: [
          order('1104', 2),
          order('1101', 30),
          order('2101', 10, { houseDTO: freezer, assistUnit: '只', assistUnitAmount: 8 }),
        ],
      },
    ],
  }),
]

const lines = '/accounts/:account/users/:user/stockOrderDetails'

/** Adds the price agreed with the supplier: fixed for potatoes, by the box for tomatoes, none for onions. */
function planned({ price, taxPrice, tax, ...line }: Fields): Fields {
  const { code } = line.goodsDTO as Fields
  // The price fields were already split off in the parameter, so onions come back with neither a
  // plan nor prices of their own.
  if (code === '1103') return line
  const box = code === '1104' ? billLine('1104', {}, '箱') : undefined
  // For tomatoes the prices and the unit are those of a box, but the tax rate stays that of the
  // picked line. For other goods `box` is undefined and each `??` falls back to the line. Carrots
  // get a rate of 0.065 in place of their own.
  const plan = {
    price: box?.price ?? price,
    priceWithTax: box?.taxPrice ?? taxPrice,
    taxes: code === '1102' ? 0.065 : tax,
    unit: box?.unitDTO ?? line.unitDTO,
    priced: code === '1101',
    ...{ floatRate: 0, downFloatRate: 0 },
  }
  // Potatoes are the only goods with '1' here, in step with `priced` in the plan.
  return { ...line, pricePlanDTO: plan, getPriceWay: code === '1101' ? '1' : '0' }
}

export const routes: Route[] = [
  { path: lines, answer: (call) => ({ stockOrderBillDetails: pickLines(call).map(planned) }) },
  {
    path: lines,
    m: 'getOftenOrderGoods',
    // Each plan line is priced again from its code and amount, with the plan line itself passed as
    // the overrides. The reference tax, price and unit are then taken from the plan line, not from
    // the newly priced one.
    answer: (call) => ({
      shopOrderBillDetails: linesOfPlans(call).map((line) => ({
        ...order(String((line.goodsDTO as Fields).code), Number(line.busUnitAmount), line),
        consultTax: line.tax,
        consultTaxPrice: line.taxPrice,
        consultUnitDTO: line.unitDTO,
      })),
    }),
  },
]
