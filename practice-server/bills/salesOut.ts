/*
 * Defines the bills for selling goods to outside customers, with three example bills, and the
 * routes that offer goods for their lines. `complete` fills in the costs, and the two audit
 * operations share one rule that also runs `checkStock`. Goods found by picking or by bar code
 * pass through `priced`, so both routes give lines with the same tax field.
 */
import { defineBill } from '../billResource'
import { audit, same } from '../billStates'
import { now } from '../clock'
import { customers } from '../data/partners'
import { stores, warehouses } from '../data/organisations'
import { linesByBarCode, pickOrFind, sumOf } from '../pickLines'
import type { Route } from '../route'
import { checkStock } from '../stock'
import type { Fields } from '../types'
import { completeCosts, shippedLine } from './transfers'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)
const [school, hotPot, banquets] = customers

/**
 * The examples spread this first and then override it. `now()` runs once, when the module loads,
 * so the bills that keep `arriveDate` share the same time.
 */
const header = {
  shopDTO: store,
  houseDTO: kitchen,
  arriveDate: now(),
  businessTypeDTO: {},
  billEmp: '王芳',
  stockType: 3,
}

/**
 * A gift still takes an amount from stock, but its sales money is zero with and without tax.
 */
const gift = { giftFlag: true, sendMoney: 0, sendMoneyWithTax: 0, sendTaxMoney: 0 }
const weighed = { isWeightSign: true, netWeight: 4.5, skinWeight: 0.2, grossWeight: 4.7, weightUnit: '千克' }

const sales = defineBill({
  server: 'j4',
  resource: 'salesout',
  rights: 'salesOutBill',
  numberPrefix: 'XSCK',
  tells: ['recheck', 'weighing', 'source'],
  todo: { group: '出库管理', code: 'salesOut', name: '外销出库单' },
  summary: (bill) => ({ sumSendMoney: sumOf(bill, 'sendMoneyWithTax') }),
  complete(bill) {
    // Removed before the costs are completed, so this field from the client does not stay on the
    // bill.
    delete bill.otherCheck
    completeCosts(bill)
  },
  operations: same(['editAndCheck', 'batchCheck'], { ...audit, check: checkStock }),
  // The last bill gathers the special lines: another unit, two batches of the same goods, a
  // weighed line and a gift.
  seed: () => [
    {
      ...header,
      customerDTO: banquets,
      autoType: 10,
      billEmp: '系统',
      thirdPartyId: 'DD20260105',
      paymentWay: 2,
      orderUser: '陈晨',
      orderPhone: '028-5550203',
      orderAddress: '望江路8号',
      details: [shippedLine('1001', 6, { outOrderAmount: 6 })],
    },
    {
      ...header,
      customerDTO: hotPot,
      stockType: 2,
      billState: 1,
      details: [shippedLine('1101', 30)],
    },
    {
      ...header,
      houseDTO: freezer,
      customerDTO: school,
      arriveDate: null,
      details: [
        shippedLine('1101', 40, { outOrderAmount: 40 }),
        shippedLine('5001', 3, {}, '包'),
        shippedLine('2101', 5, { batchCode: 'PC0103' }),
        shippedLine('2101', 3, { batchCode: 'PC0104' }),
        shippedLine('2001', 4.5, weighed),
        shippedLine('1104', 1, gift),
      ],
    },
  ],
})

export const bills = [sales]

/** Adds the customer's tax rate; salt has none. */
const priced = (line: Fields): Fields => ({
  ...line,
  sendTaxes: (line.goodsDTO as Fields).code === '4003' ? null : line.tax,
})

const offered = '/accounts/:account/users/:user/salesoutbilldetails/:customer'

export const routes: Route[] = [
  { server: 'j4', path: offered, answer: (call) => ({ billAndDetails: pickOrFind(call).map(priced) }) },
  {
    server: 'j4',
    path: `${offered}/barCode/:code`,
    // The zero comes after the spread so that it replaces any amount on the found line; the user
    // enters the real one.
    answer: ({ params }) => ({
      billAndDetails: linesByBarCode(params.code).map((line) => ({ ...priced(line), busUnitOutAmount: 0 })),
    }),
  },
]
