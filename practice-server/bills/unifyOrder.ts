/*
 * Defines the bill by which a store receives goods from the centre, and lets staff accept its
 * lines one by one. `groupsOf` hands out the lines sorted by staff, each with its bill's id, and
 * `accept` writes the counted amounts back by line id. Since `accept` is both an operation of the
 * bill and the answer of a separate route, a change to it affects both ways in.
 */
import { defineBill } from '../billResource'
import { billsOf } from '../billStore'
import { daysAgo } from '../clock'
import { isOpen, stateChanged } from '../billStates'
import { centre, stores, warehouses } from '../data/organisations'
import { businessTypes } from '../data/terms'
import { houseNames, pricedLine, received, sumOf } from '../pickLines'
import { differenceFilter, issue } from '../receipts'
import { isFields, type Call, type Route } from '../route'
import type { Bill, Fields } from '../types'

const [store] = stores
/**
 * Takes the store's first two warehouses in the order of the data.
 */
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/** A line as the centre has shipped it. */
function shipped(code: string, amount: number, more: Fields = {}, unitName?: string): Fields {
  // `rawAmount` keeps the shipped amount apart from the received one, which `accept` overwrites.
  const line = pricedLine(code, amount, received, { inHouseDTO: kitchen, rawAmount: amount }, unitName)
  const { assistUnit, assistUnitRatio } = line.goodsDTO as Fields
  // Packages are rounded up, as a part of one still takes a whole: 40 units at 12 per package make
  // 4. A missing or zero ratio counts as 1, which avoids dividing by zero.
  const assist = Math.ceil(amount / (Number(assistUnitRatio) || 1))
  return {
    ...{ ...line, outOrderAmount: amount, checkAmount: 0, checkFlag: '0' },
    additional: {
      redScan: 0,
      ...(assistUnit
        ? { assistUnit, assistUnitAmount: assist, assistUnitOutAmount: assist, assistUnitOrderAmount: assist }
        : {}),
    },
    ...more,
  }
}

/** Stores the amounts that the staff have accepted, which can belong to several bills. */
function accept({ world, body }: Call): Fields {
  // The body can be one line or an array of lines; both become a flat list, and entries that
  // aren't objects are skipped.
  for (const sent of [body].flat().filter(isFields)) {
    const bill = billsOf(world, distributions).find(({ details }) => details.some(({ id }) => id === sent.id))
    // Checked for each line, because the next one can belong to another bill with another state.
    if (!bill || !isOpen(distributions, bill, world)) throw stateChanged()
    const line = bill.details.find(({ id }) => id === sent.id)
    // The sums are stored as sent and not recomputed from the amount.
    const { checkAmount, inMoney, taxInMoney, inMoneyWithTax } = sent
    // Turns an amount sent as text into a number, so that '3' is stored as 3 and can be summed.
    const amount = Number(checkAmount)
    Object.assign(line ?? {}, {
      ...{ checkFlag: '1', checkAmount: amount, busUnitInAmount: amount },
      ...{ inMoney, taxInMoney, inMoneyWithTax },
    })
  }
  return { message: '验收成功' }
}

/**
 * The dates are computed once, when the module loads, and all seeded bills share them.
 */
const header = {
  rdcDTO: centre,
  shopDTO: store,
  houseDTO: { ...kitchen, editInHouse: '0', evaluateFlag: '1' },
  businessTypeDTO: businessTypes[0],
  billEmp: '系统',
  orderDate: daysAgo(2),
  deliverDate: daysAgo(1),
  arriveDate: daysAgo(0),
}

const distributions = defineBill({
  server: 'j4',
  resource: 'distributioninbills',
  rights: 'distributionInBill',
  numberPrefix: 'TPRK',
  tells: ['weighing', 'source'],
  preset: { autoType: 0, receiveState: 0 },
  todo: { group: '入库管理', code: 'unifyOrder', name: '统配入库单' },
  operations: { quickAccess: issue, accept },
  filters: differenceFilter,
  summary: (bill) => ({
    taxMoney: sumOf(bill, 'inMoneyWithTax'),
    sumAmount: sumOf(bill, 'busUnitInAmount'),
    houseName: houseNames(bill),
  }),
  // Goods 1101 are on two lines of the second bill, so only the line id tells them apart. One line
  // is already accepted, and the first bill is marked as having a difference.
  seed: () => [
    { ...header, difference: true, details: [shipped('1002', 40), shipped('4001', 6)] },
    {
      ...header,
      details: [
        shipped('1101', 10),
        shipped('1101', 5),
        shipped('2101', 10),
        shipped('1104', 2, {}, '箱'),
        shipped('2102', 20, { inHouseDTO: freezer }),
        shipped('2002', 6, { isWeightSign: true }),
        shipped('1001', 3, { checkFlag: '1', checkAmount: 3 }),
        shipped('1102', 1, { giftFlag: true, inMoney: 0, inMoneyWithTax: 0, taxInMoney: 0 }),
      ],
    },
  ],
})

export const bills = [distributions]

/** Groups the accepted lines by staff: the kitchen's staff receive fresh goods, the others the rest. */
function groupsOf(accepted: readonly Bill[]): Fields[] {
  const lines = accepted.flatMap(({ id, details }) =>
    details.map((line) => ({ ...line, billId: id }) as Fields),
  )
  // The first digit of the code decides: 1002 is fresh, 4001 is not.
  const isFresh = ({ goodsDTO }: Fields) => String((goodsDTO as Fields).code).startsWith('1')
  // A group without lines is left out, so a bill with only fresh goods gives one group.
  return [
    { id: 'q1', groupId: 'q1', groupName: '蔬菜组', groupDetails: lines.filter(isFresh) },
    { id: 'q2', groupId: 'q2', groupName: '综合组', groupDetails: lines.filter((line) => !isFresh(line)) },
  ].filter(({ groupDetails }) => groupDetails.length)
}

export const routes: Route[] = [
  {
    path: '/accounts/:shop/distributioninbills/:bill/groups',
    verb: 'GET',
    // The id '-1' stands for all bills with `billState` 0 together; any other id selects that
    // bill, whatever its state.
    answer: ({ world, params }) => ({
      billDetailGroup: groupsOf(
        billsOf(world, distributions).filter(
          ({ id, billState }) => id === params.bill || (params.bill === '-1' && billState === 0),
        ),
      ),
    }),
  },
  { path: '/accounts/:shop/distributionindetails', m: 'updateCheckAmount', answer: accept },
]
