/*
 * Simulates forecasts of how many portions of each dish a kitchen will need per day. Lines are
 * stored flat, one per dish and day, and are regrouped when read: by dish for the bill itself, by
 * raw material for the estimate. Saving, auditing and ordering follow in that order, and
 * corrections to the estimate are possible between the last two. These corrections are stored
 * apart from the lines, in `estimated`, and laid over the computed figures at each reading.
 */
import type { BillCall } from '../bill'
import { dateFrom, dateTo, isOn, type Filter } from '../billFilters'
import { defineBill } from '../billResource'
import { stateChanged } from '../billStates'
import { saveContent, viewBill } from '../billStore'
import { midnight, now } from '../clock'
import { goods } from '../data/goods'
import { stores, warehouses } from '../data/organisations'
import { page } from '../lookup'
import { isFields, type Route } from '../route'
import type { Bill, Fields } from '../types'

const [store] = stores

const dish = (foodUnitId: string, foodName: string, foodCode: string) => ({
  foodUnitId,
  name: foodName,
  foodName,
  foodCode,
  foodUnitName: '份',
})
const dishes = [
  { ...dish('fu1', '红烧肉', 'F1'), classId: 'd11' },
  { ...dish('fu2', '宫保鸡丁', 'F2'), classId: 'd11' },
  { ...dish('fu3', '清炒上海青', 'F3'), classId: 'd12' },
  { ...dish('fu4', '扬州炒饭', 'F4'), classId: 'd21' },
]

/** Matches a forecast if any of its days matches. */
const anyDay =
  (fits: Filter): Filter =>
  (bill, text) =>
    bill.details.some((day) => fits({ ...day, details: [] }, text))

/**
 * Counts different days, not lines: the sample has three lines on two days and gives 2.
 */
const dateCount = ({ details }: Bill) => new Set(details.map(({ reckonDate }) => reckonDate)).size

/** Groups the bill's lines, one per dish and day, by dish; only the dish carries the name. */
function byDish(bill: Bill): Fields {
  // Dishes keep the order in which they first appear in the lines.
  const ids = [...new Set(bill.details.map(({ foodUnitId }) => foodUnitId))]
  return {
    ...bill,
    details: ids.map((foodUnitId) => {
      const days = bill.details.filter((day) => day.foodUnitId === foodUnitId)
      // A dish missing from the list gives a group without a name, but its days are kept.
      return {
        ...dishes.find((known) => known.foodUnitId === foodUnitId),
        details: days.map(({ id, reckonDate, foodCount }) => ({ id, foodUnitId, reckonDate, foodCount })),
      }
    }),
  }
}

const raws = goods.slice(0, 3)

/** Returns the raw materials for the dishes, with the kitchen's corrections. */
function estimate({ details, estimated }: Bill): Fields[] {
  // Holds the corrections by key, or nothing if none were made yet.
  const own = isFields(estimated) ? estimated : {}
  // `sort()` compares numbers as text, which gives the right order for timestamps with the same
  // number of digits.
  const dates = [...new Set(details.map(({ reckonDate }) => Number(reckonDate)))].sort()
  return raws.map(({ units, ...raw }, index) => {
    const days = dates.map((reckonDate) => {
      const portions = details.filter((day) => day.reckonDate === reckonDate)
      // The portions of a day are multiplied by the position of the material. The sample's 20 and
      // 12.5 portions today give 32.5, 65 and 97.5 for the three materials.
      const goodsCount = portions.reduce((sum, { foodCount }) => sum + Number(foodCount), 0) * (index + 1)
      // This key goes to the client as `rawId` and comes back with a correction, so `keepEstimate`
      // must store under the same value.
      const key = `${raw.id}/${reckonDate}`
      const before = { rawId: key, reckonDate, goodsCount, customizeCount: goodsCount }
      // The correction is spread last, so its fields win over the computed count and the default
      // warehouse.
      return { ...before, house: warehouses[0], ...(isFields(own[key]) && own[key]) }
    })
    // The material takes the warehouse of its first day, corrections included.
    return { goods: raw, unit: units[0], house: days[0]?.house, abnormalInfo: '', details: days }
  })
}

function keepEstimate({ bill, body }: BillCall) {
  const days = isFields(body) && Array.isArray(body.goodsDetailMdf) ? body.goodsDetailMdf : []
  // A new correction replaces the earlier one for the same material and day as a whole; those for
  // other keys stay.
  const changed = Object.fromEntries(days.map((day: Fields) => [day.rawId, day]))
  bill.estimated = { ...(isFields(bill.estimated) && bill.estimated), ...changed }
}

/**
 * Turns the three lists of changes into text, so that two requests can be compared by content.
 */
const contentKey = (body: unknown): string | undefined =>
  isFields(body) ? JSON.stringify([body.detailAdd, body.detailMdf, body.detailDel]) : undefined

/** The client sends the same changes twice, to check them and to audit; they are stored only once. */
function audit({ world, account, bill, body }: BillCall) {
  // Checked first, so a bill that is no longer open is refused before anything is saved.
  if (bill.billState !== 0) throw stateChanged()
  // If the check already saved these changes, saving them again would add the new lines twice.
  // Different changes are saved now.
  if (bill.checked !== contentKey(body)) saveContent(world, bill, body)
  // Clearing `checked` keeps the old key from matching a later request.
  Object.assign(bill, { billState: 1, checkDate: now(), checkEmp: account.name, checked: undefined })
  return { message: '审核成功' }
}

/** Audited, and not ordered yet. */
const withoutOrder = { billState: 1, hasOrder: 0 }

/**
 * Once `generateOrderBill` sets `hasOrder` to 1, the bill no longer fits `withoutOrder`, which
 * ends both corrections and further orders.
 */
const forecasts = defineBill({
  server: 'j4',
  resource: 'foodReckonBill',
  rights: 'foodReckonBill',
  numberPrefix: 'CPYG',
  tells: ['recheck', 'source'],
  postSaves: true,
  preset: { hasOrder: 0 },
  todo: { group: '库存管理', code: 'foodReckonBill', name: '菜品预估单' },
  filters: {
    hasOrder: isOn('hasOrder'),
    createDateStart: dateFrom('billDate'),
    createateEnd: dateTo('billDate'),
    reckonDateStart: anyDay(dateFrom('reckonDate')),
    reckonDateEnd: anyDay(dateTo('reckonDate')),
  },
  // The order's number is made from the forecast's by swapping the four-letter prefix: CPYG0012
  // would become DH0012.
  summary: (bill) => ({
    reckonDateCount: dateCount(bill),
    undownBillDTOS: bill.hasOrder ? [{ sysBillCode: `DH${String(bill.sysbillCode).slice(4)}` }] : [],
  }),
  operations: {
    modify: {
      edits: true,
      message: '保存成功',
      // A save with `tocheck` remembers its content for `audit`; a plain save clears it.
      change({ bill, body, fields }) {
        bill.checked = fields.tocheck ? contentKey(body) : undefined
      },
    },
    editAndCheck: audit,
    modifyBillAndDetail: { from: withoutOrder, message: '修改成功', change: keepEstimate },
    generateOrderBill: { from: withoutOrder, set: { hasOrder: 1 } },
  },
  seed: () => [
    {
      shopDTO: store,
      billEmp: '王芳',
      details: [
        { foodUnitId: 'fu1', reckonDate: midnight(), foodCount: 20 },
        { foodUnitId: 'fu1', reckonDate: midnight(1), foodCount: 25 },
        { foodUnitId: 'fu3', reckonDate: midnight(), foodCount: 12.5 },
      ],
    },
  ],
})

export const bills = [forecasts]

const path = '/accounts/:shop/foodReckonBill/:bill'

export const routes: Route[] = [
  ...[undefined, 'goodsDetailByPage'].map((m): Route => ({
    ...{ path, m, verb: 'GET' },
    // Both routes share this handler, and `m` decides between the estimate and the bill grouped by
    // dish.
    answer(call) {
      const bill = viewBill(call, forecasts)
      return m ? { foodDTOData: estimate(bill) } : { storeBills: [byDish(bill)] }
    },
  })),
  {
    path: '/accounts/food',
    m: 'selFoodList',
    // Without a wanted class the comparison is always true, so all dishes pass; `d11` leaves the
    // first two.
    answer: (call) => {
      const wanted = call.fields.foodsSmallType
      return {
        foodDTOData: page(
          call,
          dishes.filter(({ classId }) => (wanted || classId) === classId),
          'searchText',
        ),
      }
    },
  },
]
