/*
 * Defines the bills for goods that leave a warehouse for other reasons than a sale or a move, with
 * two example bills. Each line names its own warehouse, so the summary collects the names from the
 * lines instead of the bill.
 */
import { defineBill } from '../billResource'
import { without } from '../billStore'
import { stores, warehouses } from '../data/organisations'
import { issued, pricedLine, sumOf } from '../pickLines'
import type { Fields } from '../types'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/**
 * The weights belong together: 4.7 gross less 0.2 for the packaging is 4.5 net, which is also the
 * amount of the line that uses them.
 */
const weighed = { isWeightSign: true, netWeight: 4.5, skinWeight: 0.2, grossWeight: 4.7, weightUnit: '千克' }

/** Lines of these bills have one price and one total, both without tax. */
const shippedLine = (code: string, amount: number, more: Fields): Fields =>
  without(pricedLine(code, amount, issued, more), ['taxPrice', 'outMoneyWithTax', 'taxOutMoney'])

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'otherOutBills',
    rights: 'otherOutBill',
    numberPrefix: 'QTCK',
    tells: ['recheck', 'weighing', 'source'],
    preset: { offsetFlag: false, businessTypeDTO: {} },
    todo: { group: '出库管理', code: 'otherOut', name: '其他出库单' },
    // The set drops repeated names and keeps the order of first appearance. A line without
    // `outHouseDTO` would throw here.
    summary: (bill) => ({
      sumOutMoney: sumOf(bill, 'outMoney'),
      houseName: [...new Set(bill.details.map((line) => (line.outHouseDTO as Fields).name))].join('，'),
    }),
    seed: () => [
      {
        shopDTO: store,
        billEmp: '王芳',
        details: [shippedLine('4101', 2, { outHouseDTO: kitchen })],
      },
      {
        shopDTO: store,
        billEmp: '王芳',
        autoType: null,
        details: [
          shippedLine('1101', 3, { outHouseDTO: kitchen }),
          shippedLine('2001', 4.5, { outHouseDTO: freezer, ...weighed }),
        ],
      },
    ],
  }),
]
