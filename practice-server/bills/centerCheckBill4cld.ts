import { centreHeader, centreHouses } from '../centreLines'
import { defineBill } from '../billResource'
import { checkRight } from '../billRights'
import { billStates, stateChanged } from '../billStates'
import { addBill, billsOf, deleteBill } from '../billStore'
import { goods, goodsClasses } from '../data/goods'
import { named } from '../data/records'
import { list, page } from '../lookup'
import { billLine, linesByBarCode, pickLines, round, sumOf } from '../pickLines'
import { Refusal, type Call, type Route } from '../route'
import type { BillCall, Operation } from '../bill'
import { refersTo } from '../billFilters'
import { daysAgo } from '../clock'
import type { Bill, Fields, Line } from '../types'
import type { World } from '../world'

const [vegetables, frozen] = centreHouses
const checkTypes = [named('t1', '月盘'), named('t2', '周盘')]
const businessTypeDTO = named('0430_0100_0100', '中心盘点单')

/** The stock in the books, in base units; 0 for some goods. */
const booked = (code: unknown) => (Number(code) % 5 === 0 ? 0 : 10 + (Number(code) % 7))

/** Goods with the base unit 瓶 (bottle) are counted in boxes first. */
function unitsOf({ goodsDTO }: Fields): Fields {
  const known = goods.find(({ id }) => id === (goodsDTO as Fields).id)
  const [base, pack] = known?.units ?? []
  const isBottled = base?.name === '瓶'
  const [first, second] = isBottled ? [pack, base] : [base, base]
  return {
    busUnit1: first?.name,
    busUnitRatio: first?.value,
    busUnit2: second?.name,
    busUnitRatio2: second?.value,
    assistUnit: known?.assistUnit,
    assistUnitRatio: known?.assistUnitRatio,
  }
}

/** A new line, not counted yet. */
function newLine(line: Fields): Fields {
  const units = unitsOf(line)
  const book = booked((line.goodsDTO as Fields).code)
  const isSplit = units.busUnit1 !== units.busUnit2
  return {
    ...line,
    ...units,
    tax: round(number(line.tax) * 100),
    num: 1,
    itemPack: named('p1', '散装'),
    busBillAmount1: isSplit ? 1 : book,
    busFactAmount1: 0,
    busBillAmount2: isSplit ? 3 : book,
    busFactAmount2: 0,
    assistBillAmount: units.assistUnit ? round(book / Number(units.assistUnitRatio)) : 0,
    assistFactAmount: 0,
  }
}

const counted = (code: string, busFactAmount1: number): Fields => ({
  ...newLine(billLine(code)),
  busFactAmount1,
})

const number = (value: unknown) => Number(value ?? 0)

/** Returns a line's amount in base units: "Fact" is the count, "Bill" the books. */
const baseUnits = (line: Fields, kind: 'Bill' | 'Fact') => {
  const second = line.busUnit1 === line.busUnit2 ? 0 : number(line[`bus${kind}Amount2`])
  return number(line[`bus${kind}Amount1`]) * number(line.busUnitRatio) + second * number(line.busUnitRatio2)
}

function completeLine(line: Line): void {
  const price = number(line.price)
  const [billMoney, factMoney] = [baseUnits(line, 'Bill'), baseUnits(line, 'Fact')].map((amount) =>
    round(amount * price),
  ) as [number, number]
  const withTax = (money: number) => round(money * (1 + number(line.tax) / 100))
  Object.assign(line, {
    busDiffAmount: round(number(line.busFactAmount1) - number(line.busBillAmount1)),
    busDiffAmount2: round(number(line.busFactAmount2) - number(line.busBillAmount2)),
    assistDiffAmount: round(number(line.assistFactAmount) - number(line.assistBillAmount)),
    billMoney,
    billTaxMoney: withTax(billMoney),
    factMoney,
    factTaxMoney: withTax(factMoney),
    diffMoney: round(factMoney - billMoney),
    diffTaxMoney: round(withTax(factMoney) - withTax(billMoney)),
  })
}

const complete = ({ details }: Bill) => details.forEach(completeLine)

/** The bills with gains and losses that an audit creates. */
const differenceBill = (resource: string, rights: string, numberPrefix: string, money: string, sum: string) =>
  defineBill({
    server: 'cld',
    resource,
    rights,
    numberPrefix,
    preset: { billStateFlag: '3', sortingState: '2' },
    filters: {
      getOrganId: refersTo('getOrgan'),
      sendOrganId: refersTo('sendOrgan'),
      inHouseId: refersTo('inStore'),
      outHouseId: refersTo('outStore'),
    },
    summary: (bill) => ({ [sum]: sumOf(bill, money) }),
  })
const gains = differenceBill('centerCheckInBll4cld', 'centerCheckIn4cld', 'ZXPY', 'inMoney', 'sumInMoney')
const losses = differenceBill(
  'centerCheckOutBll4cld',
  'centerCheckOut4cld',
  'ZXPK',
  'outMoney',
  'sumOutMoney',
)

/** Creates the bill with the gains, received by the warehouse, or with the losses, issued by it. */
function makeDifference(world: World, bill: Bill, isGain: boolean): string {
  const { rdcDTO, houseDTO, busUser, businessDate, billEmp } = bill
  const sign = isGain ? 1 : -1
  const lines = bill.details.flatMap((line) => {
    const amount = round((baseUnits(line, 'Fact') - baseUnits(line, 'Bill')) * sign)
    if (amount <= 0) return []
    const { goodsDTO, itemPack, price, assistUnit, assistDiffAmount } = line
    const money = round(amount * number(price))
    const assist = round(number(assistDiffAmount) * sign)
    return {
      ...{ goodsDTO, itemPack, price, assistUnit, mainAmount: amount },
      mainUnit: goods.find(({ id }) => id === (goodsDTO as Fields).id)?.unitName,
      ...(isGain
        ? { busUnitInAmount: amount, inMoney: money, inAssistAmount: assist }
        : { busUnitOutAmount: amount, outMoney: money, outAssistAmount: assist }),
    }
  })
  const sides = isGain ? { getOrgan: rdcDTO, inStore: houseDTO } : { sendOrgan: rdcDTO, outStore: houseDTO }
  const type = isGain ? named('0430_0100_0200', '中心盘盈单') : named('0430_0100_0300', '中心盘亏单')
  const header = { ...sides, busUser, businessDate, billEmp, businessTypeDTO: type, fatherId: bill.id }
  return addBill(world, isGain ? gains : losses, header, lines).id
}

/** Deletes the bills of gains and losses when the audit is revoked. */
function removeDifferences(world: World, { id }: Bill): void {
  for (const resource of [gains, losses]) {
    const made = billsOf(world, resource).filter(({ fatherId }) => fatherId === id)
    for (const bill of made) deleteBill(world, resource, bill)
  }
}

/** Treats unscanned lines as the user decided: "2" sets their count to 0. */
function settle({ world, bill, fields }: BillCall): void {
  if (fields.unScanItemFlag === '2') {
    for (const line of bill.details) if (line.scanFlag !== 1) setFacts(line, () => 0)
  }
  complete(bill)
  Object.assign(bill, {
    checkInBill: makeDifference(world, bill, true),
    checkOutBill: makeDifference(world, bill, false),
  })
}

function setFacts(line: Line, valueOf: (bookField: string) => unknown): void {
  line.busFactAmount1 = valueOf('busBillAmount1')
  line.busFactAmount2 = valueOf('busBillAmount2')
  line.assistFactAmount = valueOf('assistBillAmount')
}

/** The second check only changes the state, never the audited content. */
const recheck =
  (from: string[], billStateFlag: string): Operation =>
  ({ bill }) => {
    if (!from.includes(String(bill.billStateFlag))) throw stateChanged()
    bill.billStateFlag = billStateFlag
    return {}
  }

/** Adds those goods of the plan that the bill doesn't have yet. */
const importGoods = (codes: string[]): Operation => ({
  edits: true,
  change({ bill, world }) {
    const known = new Set(bill.details.map(({ goodsDTO }) => (goodsDTO as Fields).code))
    const added = codes.filter((code) => !known.has(code)).map((code) => newLine(billLine(code)))
    bill.details.push(...added.map((line) => ({ ...line, id: `line${++world.lastId}` })))
    complete(bill)
  },
})

const { examineBill, batchCheck } = billStates.cld.operations
const header = { ...centreHeader, businessTypeDTO, unCheckItemDoType: 1, groupFlag: 1, costType: null }

const counts = defineBill({
  server: 'cld',
  resource: 'centerCheckBill4cld',
  rights: 'centerCheckBill4cld',
  numberPrefix: 'ZXPD',
  atScale: 'anything',
  postSaves: true,
  preset: { weightState: '0', checkInBill: '', checkOutBill: '' },
  complete,
  operations: {
    examineBill: { ...examineBill, change: settle },
    batchCheck: { ...batchCheck, change: settle },
    examineBackBill: {
      from: { billStateFlag: '3' },
      set: { billStateFlag: '4', checkInBill: '', checkOutBill: '' },
      change: ({ world, bill }) => removeDifferences(world, bill),
    },
    reCheckBill: recheck(['3', '6'], '5'),
    unReCheckBill: recheck(['5'], '6'),
    mustCheck: importGoods(['1001', '1002']),
    importCheck: importGoods(['1101', '1102', '1103', '4001']),
    changeFactNum: {
      edits: true,
      check: (call) =>
        checkRight(
          call,
          call.resource,
          call.query.flag === '1' ? 'actualAmountEqualsAcc' : 'actualAmountZero',
        ),
      change({ bill, query }) {
        for (const line of bill.details) setFacts(line, (field) => (query.flag === '1' ? line[field] : 0))
        complete(bill)
      },
    },
    validate4Check: () => ({}),
    validate4Add: () => ({}),
  },
  seed: () => [
    {
      ...header,
      houseDTO: frozen,
      checkTypeDTO: checkTypes[1],
      businessDate: daysAgo(3),
      billStateFlag: '1',
      details: [counted('3003', 12)],
    },
    {
      ...header,
      houseDTO: vegetables,
      checkTypeDTO: checkTypes[0],
      details: [
        counted('1101', 12),
        { ...counted('4001', 2), busFactAmount2: 5 },
        counted('2101', 3),
        counted('1103', 0),
      ],
    },
  ],
})

export const bills = [counts, gains, losses]

const billOf = ({ world, fields }: Call) => billsOf(world, counts).find(({ id }) => id === fields.billId)

/** Whether the plan includes the goods; users may add the centre's other goods as well. */
const isPlanned = ({ goodsDTO }: Fields) => Number((goodsDTO as Fields).code) < 3000

const pickBy =
  (planned: boolean) =>
  (call: Call): Fields[] => {
    const found = pickLines({ ...call, fields: { ...call.fields, paged: false } })
    const offered = found.filter((row) => isPlanned(row) === planned)
    return page(call, offered).map(({ goodsDTO, ...row }) => ({
      goodsDTO,
      assistUnit: unitsOf({ ...row, goodsDTO }).assistUnit,
    }))
  }

function lineData(call: Call): Fields[] {
  const ofGoods = ({ goodsDTO }: Fields) => (goodsDTO as Fields).id === call.fields.itemId
  const held = billOf(call)?.details.find(ofGoods)
  const { code = '' } = goods.find(({ id }) => id === call.fields.itemId) ?? {}
  return [held ?? newLine(billLine(code))]
}

/** A bottle's barcode means a single bottle, although bottles are also counted in boxes. */
function readCode(call: Call): Fields {
  const [line] = linesByBarCode(call.fields.barcode)
  if (!line) throw new Refusal('未查询到该品项')
  const { busUnit2, busUnitRatio2 } = unitsOf(line)
  const data = {
    houseName: (billOf(call)?.houseDTO as Fields | undefined)?.name,
    itemName: (line.goodsDTO as Fields).name,
    unit1Name: busUnit2,
    unit1Ratio: busUnitRatio2,
  }
  return { goodsInfo: [{ goodsDTO: line.goodsDTO }], scanResult: { data } }
}

const resource = '/accounts/:account/centerCheckBill4cld'

export const routes: Route[] = [
  list(`${resource}/checkType`, 'baseDataVO', checkTypes, { textField: 'keyword' }),
  list('/accounts/:account/users/:user/businessTypes', 'businessTypes', [businessTypeDTO], {
    m: 'list4CenterCheck',
  }),
  list(`${resource}/checkplan/itemstypes`, 'goodsTypes', goodsClasses),
  list(`${resource}/additional/itemstypes`, 'goodsTypes', goodsClasses),
  { path: `${resource}/checkplan/items`, answer: pickBy(true) },
  { path: `${resource}/additional/items`, answer: pickBy(false) },
  { path: `${resource}/checkplan/items/details`, answer: lineData },
  { path: '/accounts/:account/users/:user/common/scancode', answer: readCode },
]
