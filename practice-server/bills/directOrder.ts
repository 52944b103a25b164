/*
 * Provides receipts for goods that reach a store's warehouses through the centre. The sample lines
 * are built by `passed` and priced by `pricedLine`, while the operations and the difference filter
 * are shared ones from `receipts`. The summary is derived from the lines.
 */
import { defineBill } from '../billResource'
import { daysAgo } from '../clock'
import { centre, stores, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { businessTypes } from '../data/terms'
import { houseNames, pricedLine, received, sumOf } from '../pickLines'
import { differenceFilter, freeBills, issue } from '../receipts'
import type { Fields } from '../types'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/**
 * `more` comes last and can replace the warehouse or `rawAmount`, which otherwise equals the
 * amount.
 */
const passed = (code: string, amount: number, unitName?: string, inHouseDTO = kitchen, more: Fields = {}) =>
  pricedLine(code, amount, received, { inHouseDTO, rawAmount: amount, ...more }, unitName)

const header = {
  rdcDTO: centre,
  shopDTO: store,
  businessTypeDTO: businessTypes[0],
  billEmp: '系统',
  orderDate: daysAgo(2),
  arriveDate: daysAgo(0),
}

/**
 * The `rtnState` filter accepts a bill if one line matches, so a bill with both kinds of lines is
 * found under either value.
 */
export const bills = [
  defineBill({
    server: 'j4',
    resource: 'shopstraightinbills',
    rights: 'shopStraightInBill',
    numberPrefix: 'ZTRK',
    tells: ['weighing'],
    preset: { autoType: 0, receiveState: 0, openSupplement: '0' },
    todo: { group: '入库管理', code: 'directOrder', name: '直通入库单' },
    operations: { quickAccess: issue, getBill4MoneyIsZero: freeBills },
    filters: {
      ...differenceFilter,
      // Lines without `rtnState` count as not returned.
      rtnState: ({ details }, value) =>
        details.some(({ additional }) => String((additional as Fields | null)?.rtnState ?? 0) === value),
    },
    // `taxMoney` carries the total including tax, not the tax alone.
    summary: (bill) => ({ taxMoney: sumOf(bill, 'inMoneyWithTax'), inHouseName: houseNames(bill) }),
    // The second bill splits goods 2101 between two warehouses, 10 and 5, and has a gift line with
    // all money set to 0.
    seed: () => [
      { ...header, supplierDTO: suppliers[2], difference: true, details: [passed('3001', 8)] },
      {
        ...header,
        supplierDTO: suppliers[0],
        details: [
          passed('1104', 2, '箱'),
          passed('2101', 10, undefined, kitchen, {
            additional: { assistUnit: '只', assistUnitAmount: 8, redScan: 0 },
          }),
          passed('2101', 5, undefined, freezer, {
            additional: { assistUnit: '只', assistUnitAmount: 4, redScan: 0 },
          }),
          passed('1101', 30, undefined, kitchen, { isWeightSign: true }),
          passed('1001', 1, undefined, kitchen, {
            ...{ giftFlag: true, inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0 },
          }),
        ],
      },
    ],
  }),
]
