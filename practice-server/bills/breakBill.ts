import { equals } from '../billFilters'
import { defineBill } from '../billResource'
import { addBill } from '../billStore'
import { now } from '../clock'
import { stores, warehouses } from '../data/organisations'
import { approvalBusinessTypeId, businessTypes } from '../data/terms'
import { explode } from '../materials'
import { issued, pricedLine, sumOf } from '../pickLines'
import { isFields, type Call, type Route } from '../route'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

const lossReports = defineBill({
  server: 'j4',
  resource: 'breakBills',
  rights: 'breakBill',
  numberPrefix: 'BS',
  tells: ['approval', 'source'],
  approval: 'breakBill',
  filters: { reckonBreak: equals('reckonBreak') },
  preset: { reckonBreak: '0', businessTypeDTO: {} },
  todo: { group: '库存管理', code: 'breakBill', name: '报损单' },
  summary: (bill) => ({
    sumOutMoney: sumOf(bill, 'outMoney'),
    sumTaxOutMoney: sumOf(bill, 'outMoneyWithTax'),
  }),
  seed: () => [
    {
      shopDTO: store,
      billEmp: '王芳',
      businessTypeDTO: businessTypes.find(({ id }) => id === approvalBusinessTypeId),
      details: [pricedLine('1101', 3, issued, { outHouseDTO: kitchen })],
    },
    {
      shopDTO: store,
      billEmp: '王芳',
      ...{ progress: null, viewState: null },
      details: [
        pricedLine('1104', 2, issued, { outHouseDTO: kitchen }),
        pricedLine('2001', 1.5, issued, { outHouseDTO: freezer }),
      ],
    },
  ],
})

export const bills = [lossReports]

const resource = '/accounts/:shop/breakBills'

const houseOf = ({ fields }: Call) => ({ ...warehouses.find(({ id }) => id === fields.houseId) })

/** Creates a loss report and audits it at once. */
function addAudited({ world, body, account }: Call) {
  const { detailAdd, ...header } = isFields(body) ? body : {}
  const lines = Array.isArray(detailAdd) ? detailAdd.filter(isFields) : []
  const audited = { billState: 1, checkEmp: account.name, checkDate: now(), billEmp: account.name }
  addBill(world, lossReports, { ...header, ...audited }, lines)
  return { message: '报损成功' }
}

export const routes: Route[] = [
  { path: resource, m: 'addAndCheckBill', answer: addAudited },
  {
    path: `${resource}/details`,
    m: 'breakBillBom',
    answer: (call) =>
      explode(call, { chosen: 'bom', held: 'billBom', amount: 'bomAmount', house: houseOf(call) }),
  },
  {
    path: `${resource}/details`,
    m: 'breakBillFood',
    answer: (call) =>
      explode(call, { chosen: 'food', held: 'billFood', amount: 'foodAmount', house: houseOf(call) }),
  },
]
