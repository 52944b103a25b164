/*
 * Provides the bills with which a store's departments draw goods from its warehouses. Sample lines
 * come from `issued`, and lines picked in the client from the first route; both start with the
 * same stock of 50. A further route breaks chosen products down into material lines for one
 * warehouse. The other two serve lists for the form.
 */
import { refersTo } from '../billFilters'
import { defineBill } from '../billResource'
import { departments, stores, warehouses } from '../data/organisations'
import { buyers } from '../data/people'
import { businessTypes } from '../data/terms'
import { list } from '../lookup'
import { explode } from '../materials'
import { issued as issuedFields, pickLines, pricedLine, sumOf } from '../pickLines'
import type { Call, Route } from '../route'
import type { Fields } from '../types'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/**
 * Takes the kitchen as the warehouse unless told otherwise. The imported `issued` is renamed to
 * `issuedFields` because this function uses the name.
 */
const issued = (code: string, amount: number, outHouseDTO = kitchen, unitName?: string): Fields =>
  pricedLine(code, amount, issuedFields, { outHouseDTO, storeAmount: 50 }, unitName)

const header = {
  shopDTO: store,
  departmentDTO: departments[0],
  employeeDTO: buyers[0],
  businessTypeDTO: businessTypes[0],
  subjectDTO: { id: 'sub1', name: '原料成本' },
  billEmp: '王芳',
  billMemo: '',
}

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'departmentReceive',
    rights: 'departmentReceiveBill',
    numberPrefix: 'BMLY',
    tells: ['recheck', 'weighing', 'approval', 'source'],
    approval: 'departmentReceiveBill',
    todo: { group: '库存管理', code: 'departmentReceive', name: '部门领用单' },
    filters: { departmentId: refersTo('departmentDTO') },
    summary: (bill) => ({ sumOutMoney: sumOf(bill, 'outMoney') }),
    // The second bill sets `weightState` to null and `progress` to undefined explicitly, and draws
    // from two warehouses.
    seed: () => [
      { ...header, billState: 1, details: [issued('4101', 2)] },
      {
        ...header,
        departmentDTO: departments[1],
        ...{ weightState: null, progress: undefined },
        details: [issued('1101', 3, kitchen, '袋'), issued('1001', 5), issued('2101', 6, freezer)],
      },
    ],
  }),
]

const user = '/accounts/:account/users/:user'

/** Creates lines of products for the chosen warehouse. */
function explodeBoms(call: Call): Fields {
  // Spreading a missing warehouse gives an empty record, so an unknown `houseId` still passes an
  // object to `explode`.
  const house = { ...warehouses.find(({ id }) => id === call.fields.houseId) }
  // The first three options are names of fields, not values; only `house` is data.
  return explode(call, { chosen: 'bom', held: 'billBom', amount: 'bomAmount', house })
}

export const routes: Route[] = [
  {
    path: `${user}/departmentreceivedetails`,
    m: 'getFullkcAmoutGoodslist',
    // Nothing is issued yet, so the amount starts at 0 for the user to fill in.
    answer: (call) => ({ billAndDetails: pickLines(call, { busUnitOutAmount: 0, storeAmount: 50 }) }),
  },
  { path: `${user}/departmentreceivedetails`, m: 'departmentBillBom', answer: explodeBoms },
  list(`${user}/employee/report/:of`, 'employeeDTOData', buyers),
  list(`${user}/subject`, 'subjectData', [{ id: 'sub1', name: '原料成本' }]),
]
