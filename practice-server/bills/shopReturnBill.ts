/*
 * Defines purchase returns to suppliers as one bill resource on the `j4` server. The seed bills
 * spread a common header and get their lines from `returned`, with overrides for house, gift and
 * second unit. List figures come from a bill's lines through `summary`, and the combined
 * edit-and-audit operation is handed to `auditReturned`.
 */
import { equals } from '../billFilters'
import { defineBill } from '../billResource'
import { stores, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { buyers } from '../data/people'
import { businessTypes } from '../data/terms'
import { sumOf } from '../pickLines'
import { auditReturned, returned } from '../returns'
import type { Fields } from '../types'

const [store] = stores
/**
 * The leading comma skips the store's first warehouse, so `freezer` depends on the order of
 * `warehouses`.
 */
const [, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

const header = {
  shopDTO: store,
  supplierDTO: suppliers[0],
  businessTypeDTO: businessTypes[0],
  stockEmpDTO: buyers[0],
  billEmp: '王芳',
}

/** Returns to suppliers. */
export const bills = [
  defineBill({
    server: 'j4',
    resource: 'stockRtnBills',
    rights: 'shopReturnBill',
    numberPrefix: 'CGTH',
    atScale: 'changes',
    tells: ['recheck', 'weighing', 'source'],
    preset: { stockType: 0, ediSendState: 0 },
    todo: { group: '库存管理', code: 'shopReturnBill', name: '采购退货单' },
    operations: { editAndCheck: auditReturned },
    filters: { billSendState: equals('ediSendState') },
    // Only the first line gives the house name, so a bill spread over two houses shows one of
    // them; without lines the name is undefined.
    summary: (bill) => ({
      taxMoney: sumOf(bill, 'outMoneyWithTax'),
      sumAmount: sumOf(bill, 'busUnitOutAmount'),
      houseName: (bill.details[0]?.outHouseDTO as Fields | undefined)?.name,
    }),
    seed: () => [
      { ...header, autoType: 10, details: [returned('1101', 3)] },
      { ...header, billState: 1, details: [returned('2102', 4, { outHouseDTO: freezer })] },
      {
        ...header,
        details: [
          returned('1104', 2),
          returned('2101', 5, {
            outHouseDTO: freezer,
            additional: { assistUnit: '只', assistUnitAmount: 4 },
          }),
          returned('1102', 1, { giftFlag: true, outMoney: 0, outMoneyWithTax: 0, taxOutMoney: 0 }),
        ],
      },
    ],
  }),
]
