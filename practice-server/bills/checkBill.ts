/*
 * Simulates stock counts in a shop. A new bill names goods or a plan, and `complete` turns these
 * into lines; two operations later refresh the book amounts or append goods that are in stock. The
 * remaining routes hand lines back in the answer without storing them: goods with their units,
 * products broken down into materials, and counts heard in a recording. Lines refer to goods by id
 * while the helpers work with codes, so `codeOf` links the two throughout.
 */
import { defineBill } from '../billResource'
import { checkLine, stockOf } from '../checkLines'
import { timeOf } from '../clock'
import { goods } from '../data/goods'
import { stores, warehouses } from '../data/organisations'
import { named } from '../data/records'
import { list } from '../lookup'
import { recipe } from '../materials'
import { pickLines, round, sumOf } from '../pickLines'
import { isFields, type Call, type Route } from '../route'
import type { Bill, Fields } from '../types'
import { newId, type World } from '../world'

const [store] = stores
/**
 * Taken by position from the store's warehouses, so their order in the data matters.
 */
const [kitchen, freezer, dry] = warehouses.filter(({ shopId }) => shopId === store?.id)

const plans = [named('p1', '每日必盘'), named('p2', '月底全盘')]
/**
 * Plan `p2` covers all goods. Any other id, even an unknown one, gives the goods of class `t41`.
 */
const codesOfPlan = (planId: unknown) =>
  goods.filter(({ classId }) => planId === 'p2' || classId === 't41').map(({ code }) => code)

/**
 * Anything but an array becomes an empty list, and entries that aren't records are dropped, so
 * callers can pass request data directly.
 */
const listOf = (value: unknown) => (Array.isArray(value) ? value.filter(isFields) : [])
const idOf = (record: unknown) => (isFields(record) ? record.id : undefined)
/**
 * Gives an empty code when the record or its goods can't be found.
 */
const codeOf = (record: unknown) => goods.find(({ id }) => id === idOf(record))?.code ?? ''

/** Creates lines for goods: one per item, or one per batch. */
const linesOf = (codes: readonly string[], { hasSumBatch }: Fields): Fields[] =>
  codes.flatMap((code) =>
    (hasSumBatch ? [{}] : [{ batchCode: 'PC0107' }, { batchCode: 'PC0108' }]).map((fields) =>
      checkLine(code, fields),
    ),
  )

/**
 * The new id is set after the spread, so it replaces any id that `checkLine` may give. Existing
 * lines keep their place, as new ones go to the end.
 */
const addLines = (bill: Bill, world: World, codes: readonly string[]) =>
  bill.details.push(...linesOf(codes, bill).map((line) => ({ ...line, id: newId(world, 'line') })))

/** Creates the lines of a new bill from picked goods or a plan. */
function complete(bill: Bill, world: World): void {
  const { goodsIdList, planDTO } = bill
  // Set before lines are added, because `linesOf` reads it to choose between one line per item and
  // two batch lines.
  bill.hasSumBatch = Boolean(bill.hasSumBatch)
  // Ids arrive bare, so they are wrapped in a record for `codeOf`.
  if (Array.isArray(goodsIdList))
    addLines(
      bill,
      world,
      goodsIdList.map((id) => codeOf({ id })),
    )
  // A bill with both picked goods and a plan gets the lines of both, and goods named in both
  // appear twice.
  if (isFields(planDTO)) {
    bill.planName = planDTO.name
    addLines(bill, world, codesOfPlan(planDTO.id))
  }
  // These two fields are just input for creating lines, so they don't stay on the bill.
  delete bill.goodsIdList
  delete bill.planDTO
}

/**
 * Replaces the book amount of the lines and leaves the counted amounts alone.
 */
function refreshBooks({ details }: Bill): void {
  for (const line of details) line.accountAmount = stockOf(codeOf(line.goodsDTO))
}

function addStocked(bill: Bill, world: World): void {
  // Goods already on the bill are left out below, so running the operation again adds no second
  // line for them.
  const held = bill.details.map(({ goodsDTO }) => codeOf(goodsDTO))
  const stocked = goods.map(({ code }) => code).filter((code) => stockOf(code) > 0)
  addLines(
    bill,
    world,
    stocked.filter((code) => !held.includes(code)),
  )
}

const header = { shopDTO: store, planId: '', businessTypeDTO: {}, billEmp: '王芳' }

export const bills = [
  defineBill({
    server: 'j4',
    resource: 'checkbills',
    rights: 'shopCheckBill',
    answerKey: 'checkBills',
    numberPrefix: 'PD',
    tells: ['recheck', 'weighing'],
    todo: { group: '库存管理', code: 'checkBill', name: '盘点单' },
    operations: {
      refreshBill: { edits: true, change: ({ bill }) => refreshBooks(bill) },
      addItemsToDetail: { edits: true, change: ({ bill, world }) => addStocked(bill, world) },
    },
    complete,
    // Operations use `billReState`, lists use `reCheckState`.
    summary: (bill) => ({
      ...{ reCheckState: bill.billReState, billReState: undefined },
      sumPLMoney: -sumOf(bill, 'diffAmount'),
      sumAmount: sumOf(bill, 'busUnitAmount'),
    }),
    // The second bill takes up to 23 goods in two batches each. That makes 46 lines, and
    // `slice(1)` drops the first, leaving 45.
    seed: () => [
      {
        ...header,
        houseDTO: dry,
        hasSumBatch: true,
        billState: 1,
        details: [checkLine('4101', { busUnitAmount: 3, diffAmount: 2 })],
      },
      {
        ...header,
        houseDTO: freezer,
        hasSumBatch: false,
        // More lines than the client draws at a time.
        details: linesOf(
          goods.slice(0, 23).map(({ code }) => code),
          {},
        ).slice(1),
      },
      {
        ...header,
        houseDTO: dry,
        planId: 'p1',
        planName: '每日必盘',
        hasSumBatch: true,
        details: linesOf(codesOfPlan('p1'), { hasSumBatch: true }),
      },
      {
        ...header,
        houseDTO: { ...kitchen, isCheckItem: '1' },
        hasSumBatch: true,
        details: linesOf(['1001', '4001', '2101'], { hasSumBatch: true }),
      },
    ],
  }),
]

const user = '/accounts/:shop/users/:user'
const details = '/accounts/:shop/checkbills/:bill/details'

/** `units` marks the units in which goods are counted, and the one that the books use. */
const goodsWithUnits = (call: Call) =>
  pickLines(call).map(({ goodsDTO }) => {
    // Unknown goods get an empty list of units.
    const { units = [] } = goods.find(({ id }) => id === idOf(goodsDTO)) ?? {}
    // At most two units are kept. The first is marked `operUnit` and the last one kept
    // `checkUnit`; goods with a single unit carry both marks.
    const unitDTOS = units.slice(0, 2).map((unit, index) => ({
      ...unit,
      operUnit: index === 0 ? '1' : '0',
      checkUnit: index === Math.min(units.length, 2) - 1 ? '1' : '0',
    }))
    return { ...(isFields(goodsDTO) && goodsDTO), unitDTOS }
  })

/** Adds the materials of products to the counts of the sent lines, and appends lines for new materials. */
function countBoms({ body }: Call) {
  const sent = isFields(body) ? body : {}
  const boms = listOf(sent.bom)
  // The lines are cloned because the loop below changes their counts, which would otherwise alter
  // the request body.
  const lines = structuredClone(listOf(sent.details))
  // The amounts of all products are added up, and the one recipe is applied to the total.
  const count = boms.reduce((sum, { bomAmount }) => sum + Number(bomAmount), 0)
  for (const [code, each] of Object.entries(recipe)) {
    let line = lines.find(({ goodsDTO }) => codeOf(goodsDTO) === code)
    // The new line is pushed before its count is set. This works because the list and `line` hold
    // the same object.
    if (!line) lines.push((line = checkLine(code)))
    const { value = 1 } = line.goodsCheckUnit as { value?: number }
    // Adds to what was already counted, converted to the check unit. With products of 3 and 2, 4
    // of a material per product and a unit value of 10, the line grows by 5 × 4 / 10 = 2.
    line.checkUnitAmount = round(Number(line.checkUnitAmount ?? 0) + (count * each) / value)
  }
  // Products from earlier calls come back together with the new ones, so the client can send the
  // whole list next time.
  return { billBom: [{ details: lines, billBom: [...listOf(sent.billBom), ...boms] }] }
}

/** Reads goods and counts from a recording: "生抽酱油 5，蚝油 2". */
function hear({ fields }: Call) {
  // The file arrives as a data URL, so the content is what follows the comma. Without a comma the
  // text is empty and no lines result.
  const said = Buffer.from(String(fields.file).split(',')[1] ?? '', 'base64').toString()
  const checkBillDetails = said.split('，').flatMap((part) => {
    const [name, amount] = part.split(' ')
    const found = goods.find((known) => known.name === name)
    // The name must match exactly; parts with an unknown name are skipped. "生抽酱油 5" gives a line
    // with a `checkUnitAmount` of 5.
    return found ? [checkLine(found.code, { busUnitAmount: 0, checkUnitAmount: Number(amount) })] : []
  })
  return { checkBillDetails }
}

export const routes: Route[] = [
  { path: '/upload/shops/:shop/users/:user/checkId/:bill/checkbills', answer: hear },
  list(`${user}/checkplans`, 'checkPlans', plans, { textField: 'keyWord' }),
  ...['list4CheckBill', 'list4AddCheckDetail', 'list4CheckBillInventory', 'list4AddCheckDetailPlan'].map(
    (m): Route => ({ path: `${user}/goods`, m, answer: (call) => ({ goods: goodsWithUnits(call) }) }),
  ),
  {
    path: details,
    // Builds new lines from the goods alone, so amounts in the sent lines aren't carried over.
    answer: ({ body }) => ({
      checkBillDetails: listOf(body).map(({ goodsDTO }) => checkLine(codeOf(goodsDTO))),
    }),
  },
  { path: details, m: 'checkBillBom', answer: countBoms },
  {
    path: '/accounts/:shop/checkbills/users/:user/detailId/:line',
    m: 'getProduceDetailList',
    answer: () => ({
      checkProduces: [{ produceDate: timeOf('2026-01-05'), busUnitAmount: 2 }],
    }),
  },
]
