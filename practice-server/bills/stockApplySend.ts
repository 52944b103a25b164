/*
 * Runs the screen where waiting requisition lines are assigned to suppliers. The left list shows
 * one row for each requisition, the right list the lines of the chosen ones, and both read from
 * `waitingLines`. Saving, assigning and giving up work on the lines posted in `details`, the last
 * two after a check of the user's right. `applies` is used here as the store behind these routes
 * and isn't exported as a bill.
 */
import { defineBill } from '../billResource'
import { checkRight } from '../billRights'
import { daysAgo } from '../clock'
import { centre, stores, warehouses } from '../data/organisations'
import { suppliers } from '../data/partners'
import { named } from '../data/records'
import {
  giveUp,
  linesIn,
  saveLines,
  send,
  supplierOffers,
  tickedLines,
  waiting,
  waitingLines,
} from '../dispatching'
import { list, page } from '../lookup'
import type { Call, Route } from '../route'
import type { Fields } from '../types'

const [vegetables, frozen, dry] = warehouses.filter(({ shopId }) => shopId === centre.id)
const [store] = stores
const kitchen = warehouses.find(({ shopId }) => shopId === store?.id)

/**
 * `named` gets only the supplier's id and name. If there is no supplier at this index,
 * `supplierDTO` is undefined.
 */
const suppliedBy = (index: number) => {
  const supplier = suppliers[index]
  return { supplierDTO: supplier && named(supplier.id, supplier.name) }
}

/** Requisitions that haven't been sent to suppliers yet. */
const applies = defineBill({
  server: 'j4',
  resource: 'appliedGoods',
  rights: 'stockApplySend',
  numberPrefix: 'CGSQ',
  seed: () => [
    {
      shopDTO: centre,
      businessTypeDTO: named('b1', '日常'),
      businessDate: daysAgo(2),
      arriveDate: daysAgo(-1),
      details: [
        waiting('1101', 40, { houseDTO: vegetables, kcAmount: 12, ...suppliedBy(0) }),
        waiting('2101', 20, { houseDTO: frozen, kcAmount: 20 }),
      ],
    },
    {
      shopDTO: centre,
      businessTypeDTO: named('b2', '补货'),
      businessDate: daysAgo(1),
      arriveDate: daysAgo(-1),
      details: [
        waiting('1101', 15, { houseDTO: dry, kcAmount: 30, ...suppliedBy(0) }),
        waiting('4102', 100, { houseDTO: dry, kcAmount: 25, memo: '新米' }),
      ],
    },
    {
      shopDTO: store,
      businessTypeDTO: named('b1', '日常'),
      businessDate: daysAgo(1),
      arriveDate: daysAgo(-2),
      details: [waiting('1001', 8, { houseDTO: kitchen, kcAmount: 1, ...suppliedBy(0) })],
    },
  ],
})

const idOf = (record: unknown) => (record as Fields | undefined)?.id
/**
 * A filter that is missing or empty lets everything through. Otherwise the comparison is strict,
 * so the id must have the same type as the one in the record.
 */
const isAsked = (asked: unknown, id: unknown) => !asked || asked === id

function requisitions(call: Call): Fields[] {
  const { shopId, businessType } = call.fields
  const found = waitingLines(call, applies).filter(
    ({ bill }) => isAsked(shopId, idOf(bill.shopDTO)) && isAsked(businessType, idOf(bill.businessTypeDTO)),
  )
  // Several waiting lines can belong to one bill, and the map keeps a single row for each. The
  // house name is that of the first line found: the first seed bill has lines for two houses but
  // shows one. Rows stay in the order in which `waitingLines` first gives their bills.
  const byId = new Map<unknown, Fields>()
  for (const { bill, line } of found) {
    if (!byId.has(bill.id)) byId.set(bill.id, { ...bill, houseName: (line.houseDTO as Fields).name })
  }
  return page(call, [...byId.values()], 'keyword')
}

function applyLines(call: Call): Fields[] {
  const { billId, houseId, goodsId, supplierId } = call.fields
  // Several bills can be asked for at once, as in 'a,b'. A missing `billId` turns into the text
  // 'undefined' and so finds no bill with a real id.
  const ids = String(billId).split(',')
  // Each line is copied with its bill's id, code and shop, so a row can be shown without its bill.
  // These fields come last and win over fields of the same name in the line. House, goods and
  // supplier are filtered only afterwards.
  const lines = waitingLines(call, applies)
    .filter(({ bill }) => ids.includes(String(bill.id)))
    .map(({ bill: { id, sysbillCode, shopDTO }, line }): Fields => ({
      ...line,
      billId: id,
      sysbillCode,
      shopDTO,
    }))
    .filter(
      ({ houseDTO, goodsDTO, supplierDTO }) =>
        isAsked(houseId, idOf(houseDTO)) &&
        isAsked(goodsId, idOf(goodsDTO)) &&
        isAsked(supplierId, idOf(supplierDTO)),
    )
  return page(call, lines, 'keyword')
}

/** Rice has no usual supplier. */
const usualSupplier = ({ goodsDTO }: Fields) => {
  const { id, code } = goodsDTO as Fields
  // The usual supplier is the third offer, so goods with fewer than three offers have none either.
  return code === '4102' ? undefined : supplierOffers(id)[2]
}

/**
 * Turns the posted rows into the matching lines of `applies`, for assigning as well as for giving
 * up.
 */
const ticked = ({ world, body }: Call) => tickedLines(world, applies, linesIn(body, 'details'))

const path = '/accounts/:shop/stockApplies/users/:user'

export const routes: Route[] = [
  { path, m: 'pageList4StockSendLeft', answer: (call) => ({ stockApplyBills: requisitions(call) }) },
  { path, m: 'pageList4StockSendRight', answer: (call) => ({ stockApplyBillDetails: applyLines(call) }) },
  {
    path,
    m: 'saveRigthSend',
    answer({ world, body }) {
      saveLines(world, applies, linesIn(body, 'details'))
      return { message: '保存成功' }
    },
  },
  {
    path,
    m: 'assignRight',
    answer(call) {
      // The right is checked first, so that a check that throws leaves the lines as they were.
      checkRight(call, applies, 'add')
      send(ticked(call))
      return { message: '分派成功' }
    },
  },
  {
    path,
    m: 'noAssignRight',
    answer(call) {
      checkRight(call, applies, 'del')
      giveUp(ticked(call))
      return { message: '放弃分派成功' }
    },
  },
  {
    path,
    m: 'refreshRightDefaultSupplier',
    answer(call) {
      checkRight(call, applies, 'getDefaultSupplier')
      // The ids are looked up in the result of `applyLines`, so the call must also send `billId`,
      // and its other filters apply as well. A line outside that result is missing from the
      // answer.
      const ids = String(call.fields.detailId).split(',')
      return {
        stockApplyBillDetails: applyLines(call)
          .filter(({ id }) => ids.includes(String(id)))
          .map((line) => {
            // Splits the offer into its price and the supplier itself. For rice the fallback `{}`
            // gives an empty `supplierDTO` and a null `priceWithTax`, so the line still gets an
            // entry.
            const { priceWithTax = null, ...supplierDTO } = usualSupplier(line) ?? {}
            return { id: line.id, supplierDTO, priceWithTax }
          }),
      }
    },
  },
  list('/accounts/:shop/stockApplies/:user', 'suppliers', ({ query }) => supplierOffers(query.sendGoodsId), {
    m: 'getGoodsSupplier',
    verb: 'GET',
  }),
]
