/*
 * Defines the orders that stores place with the centre, with two example bills, and the many
 * routes around them. Goods become order lines by way of `billLine` and `offered`, which adds the
 * plan's limits, attached goods and reference prices; `ordered` then sets an amount. Smart
 * ordering estimates dishes and materials from turnover, and `generate` turns the chosen ones into
 * a stored order. Goods that spoil early are checked against the order date in two places, once
 * for stored orders and once for lines still on the screen.
 */
import type { BillCall } from '../bill'
import { isOn } from '../billFilters'
import { defineBill } from '../billResource'
import { billsOf, copyBill, createBill, listOf, saveContent } from '../billStore'
import { checkRight } from '../billRights'
import { isOpen, stateChanged } from '../billStates'
import { DAY, dayOf, daysAgo, now, timeOf, toSecond } from '../clock'
import { goods } from '../data/goods'
import { stores, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { orderPlans } from '../data/terms'
import { list, page } from '../lookup'
import { addPlan, linesOfPlans } from '../orderPlans'
import { billLine, consultedLine, proposedLine, pickLines, sumOf } from '../pickLines'
import { isFields, Refusal, type Call, type Route } from '../route'
import type { Bill, Fields } from '../types'

const [store] = stores
const [kitchen, freezer] = warehouses.filter(({ shopId }) => shopId === store?.id)

const codeOf = ({ goodsDTO }: Fields) => String((goodsDTO as Fields).code)

/** The limits of the ordering plans, by goods code. 西红柿 (tomatoes) must always be ordered. */
const limits: Record<string, Fields> = {
  '1102': { maxOrder: 100, minOrder: 2, rounding: 2 },
  '1104': { must: true },
}

/**
 * Goods without a plan entry get zeros and `must: false`. An entry overrides just the fields it
 * names, so '1104' becomes required and keeps its zero limits.
 */
const limitsOf = (code: string): Fields => ({
  maxOrder: 0,
  minOrder: 0,
  rounding: 0,
  must: false,
  ...limits[code],
})

/** Goods that are added together with others, such as their seasoning, with code and amounts. */
const attached: Record<string, [code: string, amount: number, mainAmount: number][]> = {
  '2001': [
    ['1003', 2, 10],
    ['4004', 1, 20],
  ],
}

/**
 * Returns null, not an empty list, for goods that bring nothing along.
 */
function attachedOf(code: string): Fields[] | null {
  // Each rule reads as an amount of the other goods per amount of the main goods: 2 of '1003' for
  // 10 of '2001'.
  const rules = attached[code]?.map(([other, busAmount, attachGoodsMainAmount]) => {
    const { goodsDTO, unitDTO, price, taxPrice } = billLine(other)
    return {
      ...{ goods: goodsDTO, busUnit: unitDTO, busAmount, attachGoodsMainAmount },
      ...{ consultPrice: price, consultTaxPrice: taxPrice },
    }
  })
  return rules ?? null
}

/** Adds the plan's fields to a line. Carrots have a different tax rate. */
function offered(line: Fields): Fields {
  const { price, taxPrice, tax } = line
  const code = codeOf(line)
  // The line is spread after the limits, so a limit already on the line wins. The reference prices
  // start as the line's own prices.
  return {
    ...{ ...limitsOf(code), ...line, goodsAttachList: attachedOf(code) },
    ...{ consultPrice: price, consultTaxPrice: taxPrice, consultTax: code === '1102' ? 0.065 : tax },
    ...{ dispatchAttr: code === '4101' ? '2' : '0', sendGoodPlanDetailId: `supply${code}` },
  }
}

/** Proposes an amount of 2 for goods that must be ordered. */
const atLeastTwo = (line: Fields): Fields => (line.must ? consultedLine(line, 2) : line)

/**
 * The warehouse is added before `consultedLine` works out the amounts, and stays undefined if none
 * is given.
 */
const ordered = (code: string, busUnitAmount: number, houseDTO?: object): Fields =>
  consultedLine({ ...offered(billLine(code)), houseDTO }, busUnitAmount)

/** Leaf vegetables keep for three days, so they can't be ordered for a later date. */
const isTooLate = (code: string, date: unknown) => code.startsWith('10') && Number(date) > now() + 3 * DAY

/**
 * The stock figures are fixed and the same for each line. They go out in the answer without being
 * written to the bill.
 */
const stockOf = ({ bill }: BillCall) => ({
  shopOrderBills: [
    {
      details: bill.details.map(({ goodsDTO, houseDTO }) => ({
        ...{ goodsDTO, houseDTO, storeAmount: 12.5, assistUnitOrderAmount: 3 },
      })),
    },
  ],
})

const orders = defineBill({
  server: 'j4',
  resource: 'shoporders',
  rights: 'shopOrderBill',
  answerKey: 'shopOrderBills',
  numberPrefix: 'MDDD',
  tells: ['recheck', 'approval', 'source'],
  approval: 'shopOrderApproval',
  stateNames: { billReState: 'reCheckState' },
  preset: { assignState: 0, attachFlag: '0', openSupplement: '0', urgentFlag: false, businessTypeDTO: {} },
  todo: { group: '订货管理', code: 'shopOrder', name: '门店订货单' },
  // Each warehouse name appears once, in the order of the lines. The name is read through
  // `houseDTO`, so a line has to have one.
  summary: (bill) => ({
    sumAmount: sumOf(bill, 'busUnitAmount'),
    houseName: [...new Set(bill.details.map(({ houseDTO }) => (houseDTO as Fields).name))].join('，'),
  }),
  filters: { urgentFlag: isOn('urgentFlag') },
  // The stock is looked up when needed and never stored with an order.
  complete({ details }) {
    // Clients may send the looked-up figures back with a line, so they are taken off here.
    // Deleting a field that is absent does nothing.
    for (const line of details) {
      delete line.storeAmount
      delete line.assistUnitOrderAmount
    }
  },
  operations: {
    // A dispatched order can't be reopened.
    unCheck: { from: { billState: 1, reCheckState: [0, 2], assignState: 0 }, set: { billState: 0 } },
    // The new plan belongs to the order's store, while its name comes from `houseName` in the
    // request.
    createPlanByOrder({ bill, body, world }) {
      addPlan(world, String((bill.shopDTO as Fields).id), String((body as Fields).houseName))
      return { message: '保存成功' }
    },
    // Only the new id is returned; the client has to load the copy itself.
    copy: (call) => ({ shopOrderBills: [{ id: copyBill(call, call.resource, call.bill).id }] }),
    getStoreAmount: stockOf,
    updateArriveDate: {
      from: { billState: 1, assignState: 0 },
      message: '到货日期修改成功',
      // The time is cut by `toSecond` before it is stored. The state conditions above keep this
      // away from orders that are not audited or are already dispatched.
      change({ bill, fields }) {
        bill.arriveDate = toSecond(Number(fields.arriveDate))
      },
    },
    /** Checks the stored order, not the lines on the client's screen, and returns lines with their ids. */
    getMBDetailList4ModifyWorkDate: ({ bill, fields }) => ({
      shopOrderBills: [
        { ...bill, details: bill.details.filter((line) => !isTooLate(codeOf(line), fields.businessDate)) },
      ],
    }),
    // An empty answer means there is nothing to ask; one free line in any of the bills is enough
    // for the question. `hasFree` is declared further down, which works because it is read when
    // the operation runs, not when the bills are defined.
    getBill4MoneyIsZero: ({ bills }) => (bills.some(hasFree) ? '存在参考价格为0的单据，是否继续审核?' : ''),
    checkAttachGoodsRepeat: () => '',
  },
  // The first order is audited and the second still open, so both the later operations and editing
  // have something to work on.
  seed: () => [
    {
      ...{ shopDTO: store, orderGoodsPlanDTO: orderPlans[0], billEmp: '王芳', billState: 1 },
      ...{ businessDate: daysAgo(1), arriveDate: now() },
      details: [ordered('1101', 10, kitchen), ordered('2101', 6, freezer)],
    },
    {
      ...{ shopDTO: store, orderGoodsPlanDTO: orderPlans[0], billEmp: '王芳' },
      arriveDate: now() + DAY,
      details: [ordered('1101', 5, kitchen), ordered('1001', 3, kitchen), ordered('2101', 4, freezer)],
    },
  ],
})

/**
 * A `consultMoney` of null also counts as 0, but a missing one becomes NaN and does not count as
 * free.
 */
const hasFree = ({ details }: Bill) => details.some(({ consultMoney }) => Number(consultMoney) === 0)

export const bills = [orders]

/**
 * Unknown ids give an empty code, which matches no plan entry and no leaf vegetable.
 */
const codeOfGoods = (id: unknown) => goods.find((known) => known.id === id)?.code ?? ''

function checkDate({ fields }: Call): Fields {
  // Anything but an array counts as no lines, and entries that are not objects are skipped, so
  // such a request passes.
  const sent = Array.isArray(fields.details) ? fields.details.filter(isFields) : []
  // The code is looked up by goods id rather than read from the client's line. A date exactly
  // three days from now is still accepted.
  const isWrong = sent.some(({ goodsDTO }) =>
    isTooLate(codeOfGoods((goodsDTO as Fields).id), fields.businessDate),
  )
  // One line that is too late refuses the whole request.
  if (isWrong) throw new Refusal('存在不能订货的品项', '1', 'ShopOrderBillDetailDTO')
  return {}
}

const lines = '/accounts/:account/users/:user/shoporderdetails'
const base = '/accounts/:shop/shoporders'

/**
 * The second plan leaves out most fields, as an example of a plan that is only partly filled in.
 */
const smartPlans = [
  {
    ...{ id: 'sp1', name: '平日预估', referenceCycle: 14, forecastAvailable: 2 },
    ...{ sameCompare: '1', ringCompare: '1', orderBeforeDay: '0', rainCount: -10, sunnyDayCount: 5 },
    ...{ otherFactor: '节日', otherFactorCount: 20 },
  },
  { id: 'sp2', name: '周末预估', sameCompare: '1' },
]

/** The store's turnover in past days; it was closed every third day. */
const turnovers = ({ fields }: Call) => ({
  smartAverDayMoneys: Array.from({ length: Number(fields.referenceCycle) }, (_day, index) => index + 1)
    .filter((days) => days % 3 > 0)
    .map((days) => ({ rq: dayOf(timeOf(fields.orderDate) - days * DAY), money: 3000 + days * 10 })),
})

/**
 * The count per thousand of turnover is scaled to the expected money and rounded up: 2.5 at 3000
 * is 7.5, so 8 portions.
 */
const dishes = ({ fields }: Call) => ({
  smartOrderFoods: [
    ['F1', '红烧肉', 'HSR', 2.5],
    ['F2', '宫保鸡丁', 'GBJD', 1.2],
  ].map(([foodCode, foodName, foodPy, foodThousandCount]) => ({
    ...{ foodCode, foodName, foodPy, foodThousandCount, foodUnitId: 'fu1', foodUnitName: '份' },
    foodReckonCount: Math.ceil((Number(foodThousandCount) * Number(fields.recMoney)) / 1000),
    ...{ busUnitAmount: 0, consultMoney: 9 },
  })),
})

const materials = ({ fields }: Call) => ({
  smartOrderGoods: ['1101', '1102', '2001'].map((code, index) => {
    const { goodsDTO, unitDTO } = billLine(code)
    // The position in the list sets the rate per thousand. With 3500 expected, the three goods get
    // 4, 7 and 11.
    const reckonCount = Math.ceil((Number(fields.recMoney) / 1000) * (index + 1))
    return { goods: goodsDTO, unit: unitDTO, previousReckonCount: 3, reckonCount }
  }),
})

/** Adds the chosen materials to an order, or creates one. */
function generate(call: Call) {
  // The right is checked first, before anything is created or changed.
  checkRight(call, orders, 'smartOrder')
  const { world, fields } = call
  // The id is split off so that it serves to find the order and is not among the header fields
  // that are saved.
  const { id, ...header } = fields.mobileBill as Fields
  const house = warehouses.find((known) => known.id === fields.houseId)
  // Both influences are fractions added to 1. With 0.25 each the factor is 1.5, and a count of 5
  // becomes 7.5, rounded up to 8.
  const change = 1 + Number(fields.influence) + Number(fields.otherInf)
  const lines = listOf(fields.goods).map(({ goods: material, customCount }) =>
    ordered(String((material as Fields).code), Math.ceil(Number(customCount) * change), house),
  )
  // Without a matching order a new one is created. An existing one must still be open, and this is
  // tested before its content is touched.
  const known = billsOf(world, orders).find((bill) => bill.id === id)
  if (known && !isOpen(orders, known, world)) throw stateChanged()
  const bill = known ?? createBill({ ...call, body: header }, orders)
  // All present lines are passed as deleted and the new ones as added, so generating again
  // replaces the lines instead of adding to them.
  saveContent(world, bill, { ...header, detailDel: bill.details, detailAdd: lines })
  bill.autoType = 2
  // Kept on the order so that the route by order id can show later how the amounts came about.
  bill.basis = [
    {
      ...{ houseName: house?.name, recMoney: fields.recMoney, averDays: fields.averDay },
      smartGoodsMemo: `<p>共<b>${lines.length}</b>个品项</p>`,
      smartPlanMemo: `参考周期${fields.referenceCycle as number}天<br/>预计可用${fields.date as number}天`,
    },
  ]
  return { shopOrderBills: [bill] }
}

/** The centre adds three kilograms of salt to every order. */
const salt = () => ordered('4003', 3, kitchen)

export const routes: Route[] = [
  list('/accounts/:account/users/:user/orderGoodPlans', 'smartOrderPlans', smartPlans, {
    m: 'getSmartOrderPlans',
    textField: 'keyWord',
  }),
  {
    path: base,
    m: 'getSaleMoney',
    // One store has its own figure, and all others share 4200.
    answer: ({ fields }) => ({ count: fields.shopId === 's01' ? 3500 : 4200 }),
  },
  { path: base, m: 'getAverDaySaleMoney', answer: turnovers },
  { path: base, m: 'pageFoodList', answer: dishes },
  { path: base, m: 'pageGoodsList', answer: materials },
  { path: base, m: 'getSmartOrderDetails', answer: generate },
  {
    path: `${base}/orderId/:bill`,
    // Orders that were not generated have no basis, and neither has an unknown id; the field is
    // then undefined.
    answer: ({ world, params }) => ({
      basis: billsOf(world, orders).find(({ id }) => id === params.bill)?.basis,
    }),
  },
  // The server knows no lines of an order that isn't stored yet.
  { path: base, m: 'getMBDetailList4ModifyWorkDate', answer: () => ({ shopOrderBills: [{ details: [] }] }) },
  {
    path: lines,
    // `offered` has to run before `atLeastTwo`, because it adds the `must` field that decides
    // about the proposed amount.
    answer: (call) => ({
      shopOrderBillDetails: pickLines(call, {}, 'goodsSmallTypeId').map(offered).map(atLeastTwo),
    }),
  },
  { path: lines, m: 'validBill', answer: checkDate },
  {
    path: lines,
    m: 'getOftenOrderGoods',
    answer: (call) => ({ shopOrderBillDetails: linesOfPlans(call).map(offered).map(proposedLine) }),
  },
  {
    path: `${base}/rondAndMin/:goods/orderPlanId/:plan`,
    // The plan in the path has no influence; the limits depend on the goods alone.
    answer: ({ params }) => ({ rondAndMins: [limitsOf(codeOfGoods(params.goods))] }),
  },
  {
    path: `${base}/orderPlanId/:plan`,
    // The answer is a bare time, two days after the start date, and not an object.
    answer: ({ fields }) => timeOf(fields.businessDateStart) + 2 * DAY,
  },
  {
    path: `${base}/users/:user`,
    m: 'getDirectGoodsSupplier',
    answer: (call) => ({ suppliers: page(call, suppliers) }),
  },
  {
    path: `${base}/assistantGoods/:bill/orderPlanId/:plan`,
    answer: () => ({ shopOrderBillDetails: [salt()] }),
  },
  {
    path: `${base}/assistantGoods`,
    // The body is an array of order ids. Each id gets a salt line of its own, since `salt()`
    // builds a new one per call.
    answer: ({ body }) => ({
      shopOrderBills: (body as string[]).map((id) => ({ sysbillCode: id, details: [salt()] })),
    }),
  },
  {
    path: '/accounts/:shop/distributionRelation',
    // Just the first store has a plan here; for others the list is empty.
    answer: ({ params }) => ({
      distributionRelations: params.shop === store?.id ? [{ orderGoodsPlan: orderPlans[0] }] : [],
    }),
  },
]
