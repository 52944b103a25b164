/*
 * Serves a store's purchase receipts, with their seed bills, filters, list totals and goods
 * picker. `bought` prices a received line, and `reported` builds on it to add what the supplier
 * announced. EDI pricing and quick issue come from the receipts module and are plugged in as
 * operations. The picker moves prices into a plan and leaves the amount to be entered.
 */
import { isOn } from '../billFilters'
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { stores, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { buyers } from '../data/people'
import { businessTypes } from '../data/terms'
import { houseNames, pickLines, pricedLine, received, round, sumOf } from '../pickLines'
import { ediPrices, issue } from '../receipts'
import type { Route } from '../route'
import type { Fields } from '../types'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

function bought(code: string, amount: number, inHouseDTO = kitchen): Fields {
  const line = pricedLine(code, amount, received, { inHouseDTO })
  // With `freightMoney` at 0, the parts without freight equal the line's full totals, so they are
  // taken straight from `inMoney` and `inMoneyWithTax`.
  const { inMoney: notFreightMoney, inMoneyWithTax: notFreightMoneyWithTax } = line
  return { ...line, additional: { notFreightMoney, notFreightMoneyWithTax, freightMoney: 0 } }
}

/** A line of ordered goods whose delivery the supplier has announced. */
function reported(code: string, amount: number, house = kitchen): Fields {
  const line = bought(code, amount, house)
  // The announced delivery matches the order exactly: `reported('2001', 18.5)` has 18.5 as both
  // ordered and delivered amount, at the line's own price with tax. The tax rate is a fraction in
  // `tax` but a percentage here, so 0.09 becomes 9.
  return {
    ...line,
    preDetailId: `order-${code}`,
    outOrderAmount: amount,
    ediDeliveryAmount: amount,
    ediDeliveryPrice: line.taxPrice,
    ediDeliveryMoneyWithTaxes: line.inMoneyWithTax,
    ediDeliveryTaxes: round(Number(line.tax) * 100),
  }
}

const header = {
  shopDTO: store,
  businessTypeDTO: businessTypes[0],
  stockEmpDTO: buyers[0],
  billEmp: '王芳',
  billMemo: '',
}

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'stockinbills',
    rights: 'shopStockInBill',
    numberPrefix: 'CGRK',
    tells: ['recheck', 'weighing', 'approval', 'source'],
    approval: 'shopStockInBill',
    preset: { stockType: 0, ediSendState: 0, receiveState: 0, businessTypeDTO: {}, stockEmpDTO: {} },
    filters: {
      // '1' keeps bills that have a business type, and every other value keeps those without one.
      // `id` is read without a guard, so a bill needs at least the empty `businessTypeDTO` from
      // the preset.
      selBillType: ({ businessTypeDTO }, value) =>
        Boolean((businessTypeDTO as Fields).id) === (value === '1'),
      overTime: isOn('overTime'),
    },
    todo: { group: '库存管理', code: 'stockInBill', name: '采购入库单' },
    operations: {
      refreshAccounts: { edits: true },
      ...ediPrices,
      quickAccess: issue,
    },
    summary: (bill) => ({
      money: sumOf(bill, 'inMoney'),
      taxMoney: sumOf(bill, 'inMoneyWithTax'),
      sumAmount: sumOf(bill, 'busUnitInAmount'),
      houseName: houseNames(bill),
    }),
    // The first bill is already audited and has its check date and checker. The second comes from
    // an order, so its lines are `reported` and it has EDI fields that the others leave to the
    // preset.
    seed: () => [
      {
        ...header,
        supplierDTO: suppliers[4],
        businessDate: daysAgo(2),
        billState: 1,
        checkDate: daysAgo(1),
        checkEmp: '李强',
        details: [bought('4101', 2), bought('4102', 100)],
      },
      {
        ...header,
        supplierDTO: suppliers[1],
        businessDate: daysAgo(1),
        fatherId: 'order1',
        weightState: null,
        ediSendState: 3,
        ediPriceFlag: '0',
        details: [reported('2001', 18.5), reported('2101', 12.5), reported('2102', 20, freezer)],
      },
      {
        ...header,
        supplierDTO: suppliers[0],
        details: [bought('1001', 15), bought('1101', 40), bought('1104', 20)],
      },
    ],
  }),
]

const org = '/accounts/:shop/users/:user'
const resource = '/accounts/:shop/stockinbills'

export const routes: Route[] = [
  {
    path: `${org}/stockindetails`,
    // `price`, `taxPrice` and `tax` are removed from the top level and appear only inside
    // `pricePlanDTO`, next to the unit they apply to. The amount starts at 0 even if the picked
    // line had one.
    answer: (call) => ({
      billAndDetails: pickLines(call).map(({ price, taxPrice, tax, ...line }) => ({
        ...line,
        busUnitInAmount: 0,
        pricePlanDTO: { price, taxes: tax, priceWithTax: taxPrice, unit: line.unitDTO },
      })),
    }),
  },
  { path: resource, m: 'getBill4MoneyIsZero', answer: () => '' },
  { path: resource, m: 'getCheckNotWorkDate', answer: () => ({}) },
  { path: resource, m: 'getCheckOverTime', answer: () => '0' },
]
