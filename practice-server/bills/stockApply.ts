/*
 * Serves purchase requisitions, which carry reference prices instead of agreed ones. Both the seed
 * bills and the goods routes pass their lines through `consulted`, so they show the same reference
 * prices. `complete` stores the requested amount on each line; `reduce` later lowers the current
 * amount of an audited bill and logs what was taken. Order plans are written by
 * `createPlanByOrder` and read back by the route for often ordered goods.
 */
import type { BillCall } from '../bill'
import { defineBill } from '../billResource'
import { daysAgo, now } from '../clock'
import { copySilently } from '../billStates'
import { stores, warehouses } from '../data/organisations'
import { addPlan, linesOfPlans } from '../orderPlans'
import { billLine, consultedLine, proposedLine, pickLines, round, sumOf } from '../pickLines'
import { isFields, Refusal, type Route } from '../route'
import type { Bill, Fields } from '../types'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

/** Adds reference prices: none for onions, and a different tax rate for carrots. */
function consulted(line: Fields): Fields {
  const { code } = line.goodsDTO as Fields
  // Null marks a missing reference price, as distinct from a price of zero; `reduce` keeps that
  // difference.
  if (code === '1103') return { ...line, consultPrice: null, consultTaxPrice: null, consultTax: null }
  const { price, taxPrice, tax } = line
  return {
    ...line,
    consultPrice: price,
    consultTaxPrice: taxPrice,
    consultTax: code === '1102' ? 0.065 : tax,
  }
}

/**
 * The reference prices must be on the line before `consultedLine` receives it with the amount.
 * `houseDTO` comes after the spread and so replaces a house that the line may already have.
 */
const requested = (code: string, busUnitAmount: number, houseDTO?: object): Fields =>
  consultedLine({ ...consulted(billLine(code)), houseDTO }, busUnitAmount)

/** Reduces amounts of an audited bill, and its reference totals with them. */
function reduce({ bill, body, account }: BillCall) {
  // Entries that aren't objects are dropped, and a body without a `details` array reduces nothing
  // but still gets the success message.
  const sent = isFields(body) && Array.isArray(body.details) ? body.details.filter(isFields) : []
  const reductions = (bill.reduce ?? []) as Fields[]
  for (const { id, reduceAmount } of sent) {
    const line = bill.details.find((held) => held.id === id)
    const before = Number(line?.busUnitAmount)
    const taken = Number(reduceAmount)
    // An unknown line, a bill that isn't in state 1 and an amount above the current one all get
    // the same refusal. Taking exactly the whole amount is allowed.
    if (!line || bill.billState !== 1 || taken > before) throw new Refusal('减单数量不能大于申购数量')
    const busUnitAmount = round(before - taken)
    // Totals shrink in proportion to the amount: with 10 reduced by 4, a total of 50 becomes 50 *
    // 6 / 10 = 30. Null is passed through, because `Number(null)` would turn a missing price into
    // 0.
    const moneys = ['consultMoney', 'consultTaxMoney', 'consultMoneyWithTax'].map((field) => [
      field,
      line[field] === null ? null : round((Number(line[field]) * busUnitAmount) / before),
    ])
    Object.assign(line, { busUnitAmount, ...Object.fromEntries(moneys) })
    // The id uses the log's length before the push, so the first entry of a bill ends in -0 and
    // the next in -1. The log must only grow for these ids to stay unique.
    reductions.push({
      id: `${line.id}-${reductions.length}`,
      goodsDTO: line.goodsDTO,
      reduceAmount: taken,
      reduceEmp: account.name,
      reduceDate: now(),
    })
  }
  bill.reduce = reductions
  return { message: '减单成功' }
}

/** Records the requested amounts, which can be reduced after the audit. */
function complete({ details }: Bill) {
  for (const line of details) {
    // `reduce` changes `busUnitAmount` and leaves `originalAmount` alone, so the amount first
    // requested stays readable.
    Object.assign(line, { assignFlag: '0', originalAmount: line.busUnitAmount, reduceAmount: 0 })
  }
}

const requisitions = defineBill({
  server: 'j4',
  resource: 'stockApplies',
  rights: 'stockApplyBill',
  answerKey: 'stockApplyBills',
  numberPrefix: 'CGSQ',
  tells: ['recheck', 'approval'],
  approval: 'stockApplyApproval',
  preset: { assignState: 0, businessTypeDTO: {}, stockEmpDTO: {} },
  todo: { group: '订货管理', code: 'stockApply', name: '采购申请单' },
  complete,
  // The recheck state is given as `reCheckState`, and `billReState` is set to undefined beside it.
  summary: (bill) => ({
    money: sumOf(bill, 'consultMoney'),
    taxMoney: sumOf(bill, 'consultMoneyWithTax'),
    sumAmount: sumOf(bill, 'busUnitAmount'),
    ...{ reCheckState: bill.billReState, billReState: undefined },
    houseName: (bill.details[0]?.houseDTO as Fields | undefined)?.name,
  }),
  operations: {
    reduceBill: reduce,
    createPlanByOrder({ bill, body, world }) {
      addPlan(world, String((bill.shopDTO as Fields).id), String((body as Fields).houseName))
      return { message: '保存成功' }
    },
    copy: copySilently,
    batchReCheck: { from: { billState: 1, billReState: 0 }, set: { billReState: 1 }, message: '复审成功' },
    unBatchRecheck: { from: { billReState: 1 }, set: { billReState: 0 }, message: '取消复审成功' },
  },
  seed: () => [
    {
      shopDTO: store,
      billEmp: '王芳',
      businessDate: daysAgo(1),
      arriveDate: now(),
      billState: 1,
      details: [requested('1101', 10, kitchen), requested('2101', 6, freezer)],
    },
    {
      shopDTO: store,
      billEmp: '王芳',
      // The server may leave out the approval fields if approvals were never switched on.
      ...{ progress: undefined, viewState: undefined },
      arriveDate: now(),
      details: [
        requested('1104', 2, kitchen),
        requested('1103', 3, kitchen),
        requested('2001', 1.5, freezer),
      ],
    },
  ],
})

export const bills = [requisitions]

const lines = '/accounts/:account/users/:user/stockApplyDetails'

export const routes: Route[] = [
  {
    path: lines,
    answer: (call) => ({ stockApplyBillDetails: pickLines(call, {}, 'goodsSmallTypeId').map(consulted) }),
  },
  {
    path: lines,
    m: 'getOftenOrderGoods',
    answer: (call) => ({ shopOrderBillDetails: linesOfPlans(call).map(consulted).map(proposedLine) }),
  },
]
