/*
 * Chains three kinds of bill so that finishing one creates the next: agreeing to an application
 * adds a shipment, and auditing a shipment adds an arrival. `linked` carries over the two sides
 * and stores the source's id as `fatherId`, while the `change` callbacks translate the lines,
 * since each kind has its own field names for amounts and sums. The lookups at the end serve the
 * application's form and count the applications that still wait.
 */
import { defineBill } from '../billResource'
import { audit, same } from '../billStates'
import { addBill, billsOf, viewBill } from '../billStore'
import { daysAgo } from '../clock'
import { centre, stores, warehouses } from '../data/organisations'
import { list } from '../lookup'
import { billLine, pickLines, pricedLine, received, round, sumOf, type LineFields } from '../pickLines'
import { Refusal, type Call, type Route } from '../route'
import type { Bill, Fields } from '../types'

// A transfer has three steps: one store applies for goods, the other agrees and ships them, and the first
// receives them.

const [first, second, third] = stores
/**
 * A store without warehouses gives an empty list, so `between` then leaves that side's house
 * undefined.
 */
const housesOf = (shop?: Fields | { id: string }) => warehouses.filter(({ shopId }) => shopId === shop?.id)

/** The two sides of a transfer, each with its first warehouse. */
const between = (inShopDTO = first, outShopDTO = second) => ({
  inShopDTO,
  inHouseDTO: housesOf(inShopDTO)[0],
  outShopDTO,
  outHouseDTO: housesOf(outShopDTO)[0],
})

/**
 * Reuses the field names of received goods, except that the amount is the one applied for.
 */
const applied: LineFields = { ...received, amount: 'busUnitAmount' }
/**
 * Tells `pricedLine` under which names an out-bound line keeps its amount and its sums.
 */
const shipped: LineFields = {
  amount: 'busUnitOutAmount',
  net: 'sendMoney',
  gross: 'sendMoneyWithTax',
  tax: 'sendTaxMoney',
}

/** Computes the cost of shipped goods from their amount; the prices in the bill don't matter. */
function costOf({ goodsDTO, unitDTO, busUnitOutAmount }: Fields): Fields {
  // Price and tax are looked up again by goods code and unit name, so the line must have both
  // `goodsDTO` and `unitDTO`; without one of them this throws.
  const { price, tax } = billLine(String((goodsDTO as Fields).code), {}, String((unitDTO as Fields).name))
  // Cost is 90 % of the goods' price. For 10 units at 2 with a tax of 0.09, the value is 20, the
  // cost 18, its tax 1.62 and the taxed cost 19.62.
  const outMoney = round(round(Number(busUnitOutAmount) * Number(price)) * 0.9)
  const taxOutMoney = round(outMoney * Number(tax))
  return { outMoney, taxOutMoney, outMoneyWithTax: round(outMoney + taxOutMoney), costTaxes: tax }
}

/** Computes the costs each time a bill is stored. */
export function completeCosts({ details }: Bill): void {
  // Writes into the lines themselves, so cost fields sent by a client are overwritten.
  for (const line of details) Object.assign(line, costOf(line))
}

const assistOf = ({ goodsDTO, assistUnitAmount = 0 }: Fields) => {
  // Goods without an assisting unit get null; otherwise a missing amount counts as 0.
  const { assistUnit } = goodsDTO as Fields
  return assistUnit ? { assistUnit, assistUnitAmount } : null
}

/** Creates a line of an out-bound bill; `more` overrides the computed fields. */
export function shippedLine(code: string, amount: number, more: Fields = {}, unitName?: string): Fields {
  // The amount applied for starts out equal to the amount shipped. As `more` is spread after the
  // costs, a gift can have sales sums of 0 and still keep its cost.
  const line = pricedLine(code, amount, shipped, {}, unitName)
  const fields = { ...line, sendTaxes: line.tax, busUnitApplyAmount: amount, additional: assistOf(line) }
  return { ...fields, ...costOf(fields), ...more }
}

/**
 * The `fatherId` set here is what the shipment's audit later searches for to see whether its
 * arrival exists.
 */
const linked = ({ id, inShopDTO, inHouseDTO, outShopDTO, outHouseDTO, businessTypeDTO }: Bill) => ({
  ...{ fatherId: id, inShopDTO, inHouseDTO, outShopDTO, outHouseDTO, businessTypeDTO },
  autoType: 0,
  billEmp: '系统',
})

const shipments = defineBill({
  server: 'j4',
  resource: 'shopMoveOutBills',
  rights: 'shopMoveOutBill',
  numberPrefix: 'DBCK',
  tells: ['weighing'],
  todo: { group: '出库管理', code: 'shopMoveOut', name: '调拨出库单' },
  summary: (bill) => ({ sumAmount: sumOf(bill, 'busUnitOutAmount') }),
  complete: completeCosts,
  operations: same(['editAndCheck', 'batchCheck'], {
    ...audit,
    // `arrivals` is declared further down, which works because this callback runs only after the
    // module has loaded.
    change({ bill, world }) {
      // A bill that is audited again already has its in-bound bill.
      if (billsOf(world, arrivals).some(({ fatherId }) => fatherId === bill.id)) return
      // The line's own id is dropped so that the arrival doesn't take over the shipment's ids. The
      // received amount and sums start equal to the shipped ones, and all other fields, costs
      // included, are carried along.
      const lines = bill.details.map(({ id: _own, ...line }) => ({
        ...line,
        busUnitInAmount: line.busUnitOutAmount,
        inMoney: line.sendMoney,
        inMoneyWithTax: line.sendMoneyWithTax,
        taxInMoney: line.sendTaxMoney,
        taxes: line.sendTaxes,
      }))
      addBill(world, arrivals, linked(bill), lines)
    },
  }),
  // The same goods appear in two batches, so code that matches lines by goods code alone would
  // confuse them.
  seed: () => [
    {
      ...between(second, first),
      billEmp: '系统',
      details: [
        shippedLine('1101', 12),
        shippedLine('2101', 5, { batchCode: 'P1' }),
        shippedLine('2101', 3, { batchCode: 'P2' }),
        shippedLine('2001', 4.5, { isWeightSign: true }),
        shippedLine('1104', 1, { giftFlag: true, sendMoney: 0, sendMoneyWithTax: 0, sendTaxMoney: 0 }),
      ],
    },
  ],
})

const arrivals = defineBill({
  server: 'j4',
  resource: 'shopMoveInBills',
  rights: 'shopMoveInBill',
  numberPrefix: 'DBRK',
  todo: { group: '入库管理', code: 'shopMoveIn', name: '调拨入库单' },
  summary: (bill) => ({ sumAmount: sumOf(bill, 'busUnitInAmount') }),
  // This arrival has no `fatherId`; it stands alone and belongs to no seeded shipment.
  seed: () => [
    { ...between(), billEmp: '系统', details: [{ ...pricedLine('1002', 6, received), taxes: 0.09 }] },
  ],
})

/**
 * Two fields hold the state. Auditing gives `billState` 1 and `moveState` 0, from where `agree`
 * leads to `moveState` 1 and `disagree` to 2. Only a refused application can be unaudited, and
 * since that leaves `moveState` at 2, the audit has to set it back to 0 before the other store can
 * decide again.
 */
const applications = defineBill({
  server: 'j4',
  resource: 'shopmoveapplybills',
  rights: 'shopMoveApplyBill',
  numberPrefix: 'DBSQ',
  preset: { moveState: 0 },
  todo: { group: '订货管理', code: 'moveOrder', name: '调拨申请单' },
  summary: (bill) => ({ sumAmount: sumOf(bill, 'busUnitAmount') }),
  operations: {
    ...same(['editAndCheck', 'batchCheck'], { ...audit, set: { billState: 1, moveState: 0 } }),
    unCheck: { from: { billState: 1, moveState: 2 }, set: { billState: 0 } },
    disagree: { from: { billState: 1, moveState: 0 }, set: { moveState: 2 } },
    agree: {
      from: { billState: 1, moveState: 0 },
      set: { moveState: 1 },
      change({ bill, world }) {
        // Lines are built anew from the goods code instead of being copied, so only the fields
        // named here come from the application. Its prices, unit and sums are kept, and the
        // shipped amount starts as the amount applied for.
        const lines = bill.details.map((line) => {
          const { busUnitAmount, inMoney, inMoneyWithTax, taxInMoney, tax } = line
          return {
            ...billLine(String((line.goodsDTO as Fields).code)),
            ...{ goodsDTO: line.goodsDTO, unitDTO: line.unitDTO, price: line.price, taxPrice: line.taxPrice },
            ...{ busUnitApplyAmount: busUnitAmount, busUnitOutAmount: busUnitAmount, sendTaxes: tax },
            ...{ sendMoney: inMoney, sendMoneyWithTax: inMoneyWithTax, sendTaxMoney: taxInMoney },
            additional: assistOf(line),
          }
        })
        addBill(world, shipments, linked(bill), lines)
      },
    },
  },
  // The first application is already audited, so it can be agreed to or refused at once; the
  // second still has to be audited.
  seed: () => [
    {
      ...between(second, first),
      businessDate: daysAgo(1),
      billState: 1,
      billEmp: '林悦',
      details: [pricedLine('1001', 8, applied)],
    },
    { ...between(first, third), billEmp: '王芳', details: [pricedLine('1101', 20, applied)] },
  ],
})

export const bills = [applications, shipments, arrivals]

const user = '/accounts/:account/users/:user'
const resource = '/accounts/:account/shopmoveapplybills'

/** Refuses to move frozen goods to a warehouse for dry goods. */
function checkHouses({ query }: Call) {
  // The check goes by warehouse names. An unknown or missing id has no name and passes, as does
  // the opposite direction.
  const nameOf = (houseId?: string) => warehouses.find(({ id }) => id === houseId)?.name
  if (nameOf(query.inHouseId) === '干货库' && nameOf(query.outHouseId) === '冷冻库') {
    throw new Refusal('冷冻库的品项不能调拨到干货库')
  }
  return {}
}

/** Returns the number of waiting applications by what they wait for. */
function backlog({ world }: Call) {
  // `savenum` is the `moveState` to count. Agreed applications, with `moveState` 1, match no
  // entry, and entries that count 0 are left out of the answer.
  const waits = [
    { sname: '未审核', billState: 0, savenum: 0 },
    { sname: '待处理', billState: 1, savenum: 0 },
    { sname: '已拒绝', billState: 1, savenum: 2 },
  ]
  return waits
    .map((entry) => ({
      ...entry,
      code: 'moveOrder',
      num: billsOf(world, applications).filter(
        ({ billState, moveState }) => billState === entry.billState && moveState === entry.savenum,
      ).length,
    }))
    .filter(({ num }) => num > 0)
}

export const routes: Route[] = [
  ...['inshops', 'outshops'].map((path) => list(`${user}/${path}`, 'shops', [...stores, centre])),
  { path: resource, m: 'getQXHouseByInOrOutHouseId', verb: 'POST', answer: checkHouses },
  {
    path: `${resource}/users/:user/:bill`,
    verb: 'GET',
    answer: (call) => ({ storeBills: [viewBill(call, applications)] }),
  },
  {
    path: `${user}/shopmoveapplydetails`,
    // Offered goods start with an amount of 0.
    answer: (call) => ({ billAndDetails: pickLines(call, { busUnitAmount: 0 }, 'goodsSmallTypeId') }),
  },
  { path: `${user}/todotypes`, m: 'backlogCountForMoveApply', answer: backlog },
]
