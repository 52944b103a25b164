/*
 * Lets the centre dispatch what the stores have ordered. `sums` groups the waiting lines by goods
 * and unit, and `orderLines` opens one such group again to show the orders behind it. Sending,
 * refusing, saving and setting a supplier then work on the stored lines, found either from the
 * lines in the request or by goods and unit. Several of these actions check a right of their own
 * before they change a line.
 */
import { defineBill } from '../billResource'
import { checkRight } from '../billRights'
import { daysAgo } from '../clock'
import { goodsClasses } from '../data/goods'
import { stores, warehouses } from '../data/organisations'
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
import { sumOf } from '../pickLines'
import type { Call, Route } from '../route'
import type { Fields, Line } from '../types'

const [first, second, third] = stores
/**
 * Finds the first warehouse of a store, and gives undefined if there is no store or it has no
 * warehouse.
 */
const houseOf = (shop?: { id: string }) => warehouses.find(({ shopId }) => shopId === shop?.id)
const [growers] = suppliers

/** The orders of all stores, as the centre sees them; the lines are summed up by goods and unit. */
const orders = defineBill({
  server: 'j4',
  resource: 'orderedGoods',
  rights: 'shopOrderSend',
  numberPrefix: 'MDDH',
  // The same goods appear in several stores and in two units, so the list has sums over more than
  // one order as well as separate rows for the second unit.
  seed: () => [
    {
      shopDTO: first,
      houseDTO: houseOf(first),
      expressFlag: '1',
      businessDate: daysAgo(2),
      details: [
        waiting('1101', 10, { goodsMemo: '要大的' }),
        waiting('1101', 2, {}, '袋'),
        waiting('2101', 5),
      ],
    },
    {
      shopDTO: second,
      houseDTO: houseOf(second),
      expressFlag: '0',
      businessDate: daysAgo(1),
      details: [waiting('1101', 6), waiting('2101', 2.5), waiting('4102', 50)],
    },
    {
      shopDTO: third,
      houseDTO: houseOf(third),
      expressFlag: '0',
      openSupplement: '1',
      businessDate: daysAgo(1),
      details: [
        waiting('1101', 4, { count: 1, supplierDTO: growers && named(growers.id, growers.name) }),
        waiting('1101', 1, {}, '袋'),
      ],
    },
  ],
})

/**
 * Identifies a row of the summed list. The unit is part of the key because amounts in different
 * units can't be added.
 */
const keyOf = ({ goodsDTO, unitDTO }: Fields) => `${(goodsDTO as Fields).id}_${(unitDTO as Fields).id}`

/** Whether an id is among the wanted ones, joined by ","; an empty filter matches all. */
const isIn = (asked: unknown, id: unknown) => !asked || String(asked).split(',').includes(String(id))

function sums(call: Call): Fields[] {
  // These hold the wanted classes, joined by ",": `goostypeso` is compared with the small class
  // and `goostypefa` with the big one.
  const { goostypefa, goostypeso } = call.fields
  const groups = new Map<string, Line[]>()
  for (const { line } of waitingLines(call, orders)) {
    groups.set(keyOf(line), [...(groups.get(keyOf(line)) ?? []), line])
  }
  return [...groups].flatMap(([id, details]) => {
    // A group is created together with its first line, so it is never empty; the goods and units
    // shown come from that line.
    const [{ goodsDTO, unitDTO, assistUnit } = {} as Line] = details
    const { classId } = goodsDTO as Fields
    // Goods know only their small class, so the big one is found by searching for the class that
    // contains it.
    const bigClass = goodsClasses.find(({ smallType }) => smallType.some((small) => small.id === classId))
    // Inside `flatMap` an empty array drops the group from the result.
    if (!isIn(goostypeso, classId) || !isIn(goostypefa, bigClass?.id)) return []
    // Lines of 10 and 6 in the same unit give an `onum` of 16. `lineIds` names the order lines
    // that make up the row.
    return {
      ...{ id, goodsDTO, unitDTO, assistUnit },
      onum: sumOf({ details }, 'busUnitAmount'),
      snum: sumOf({ details }, 'waitAmount'),
      sentAmount: sumOf({ details }, 'sentAmount'),
      assistUnitOnum: sumOf({ details }, 'assistUnitAmount'),
      assistUnitSnum: sumOf({ details }, 'assistUnitWaitAmount'),
      ...{ knum: 30, sendTypeAmount: 5 },
      lineIds: details.map((line) => line.id),
    }
  })
}

/** Returns the order lines behind a sum. */
function orderLines(call: Call): Fields[] {
  const { goodsId, unitId, detailText, shopId, houseId, supplierId, expressFlag, openSupplement } =
    call.fields
  return waitingLines(call, orders)
    .filter(({ line }) => keyOf(line) === `${String(goodsId)}_${String(unitId)}`)
    .map(({ bill, line }) => {
      // The bill's own fields are copied to each line, because the client shows lines of many
      // orders in one list. Note the different spelling of `sysBillCode` in the answer.
      const { shopDTO, houseDTO, sysbillCode, expressFlag: isUrgent, openSupplement: isLater } = bill
      const { hasAssistUnit, assistUnitRatio } = line.goodsDTO as Fields
      return {
        ...line,
        ...{ shopDTO, houseDTO, sysBillCode: sysbillCode, expressFlag: isUrgent, openSupplement: isLater },
        ...{ hasAssistUnit, assistUnitRatio, sendGoodPlanDetailId: `plan-${line.id}` },
      } as Fields
    })
    .filter(({ shopDTO, houseDTO, supplierDTO, ...line }) => {
      // A line may have no supplier yet; the empty default lets it through as long as no supplier
      // is asked for.
      const [shop, house, supplier = {}] = [shopDTO, houseDTO, supplierDTO] as Fields[]
      // All filters must match. A missing `openSupplement` counts as '0', and the search text may
      // be part of the store's name or of the bill number.
      return (
        isIn(shopId, shop?.id) &&
        isIn(houseId, house?.id) &&
        isIn(supplierId, supplier.id) &&
        isIn(expressFlag, line.expressFlag) &&
        isIn(openSupplement, line.openSupplement ?? '0') &&
        `${String(shop?.name)}${String(line.sysBillCode)}`.includes(String(detailText ?? ''))
      )
    })
}

/**
 * The client's lines serve to find the stored ones, and it is those that the actions change.
 */
const ticked = ({ world, body }: Call) => tickedLines(world, orders, linesIn(body, 'sendDetail'))

/** With `checkAll`, all lines of the goods are meant, not only the sent ones. */
function givenUp(call: Call): Line[] {
  const { checkAll, goodId, unitId } = call.fields
  if (!checkAll) return ticked(call)
  // The empty `fields` keep the request's own values from acting as filters in `waitingLines`;
  // goods and unit are compared here instead.
  return waitingLines({ ...call, fields: {} }, orders)
    .map(({ line }) => line)
    .filter((line) => keyOf(line) === `${String(goodId)}_${String(unitId)}`)
}

function giveUpOn(call: Call, lines: readonly Line[]): void {
  // Both ways of refusing goods come through here, so they need the same right, and it is checked
  // before any line changes.
  checkRight(call, orders, 'unassign')
  giveUp(lines, call.fields.noSendMemo)
}

const path = '/accounts/:shop/shoporders/users/:user'
const user = '/accounts/:account/users/:user'

/**
 * Wraps an action in a route answer. The message is returned only after the work is done, so an
 * error thrown there reaches the caller instead of a success.
 */
const done = (message: string, work: (call: Call) => void) => (call: Call) => {
  work(call)
  return { message }
}

export const routes: Route[] = [
  {
    path,
    m: 'pageList4ShopOrderSend',
    answer: (call) => ({ goodsOrderSends: page(call, sums(call), 'keyword') }),
  },
  { path, m: 'pageList4Send', answer: (call) => ({ sendAndShopOrders: orderLines(call) }) },
  {
    path,
    m: 'goodsSend',
    answer: done('分派成功', (call) => {
      // Only the number 1 ends the order line; the text '1' would count as a plain dispatch.
      // Ending needs a different right.
      const ends = call.fields.goodsSendFlag === 1
      checkRight(call, orders, ends ? 'assignAndEnd' : 'assign')
      send(ticked(call), ends)
    }),
  },
  {
    path,
    m: 'batchGoodsNoSend',
    answer: done('不分派成功', (call) => giveUpOn(call, ticked(call))),
  },
  {
    path,
    m: 'goodsNoSend',
    answer: done('不分派成功', (call) => giveUpOn(call, givenUp(call))),
  },
  {
    path,
    m: 'saveSendDetails',
    answer: done('保存成功', ({ world, body }) => saveLines(world, orders, linesIn(body, 'sendDetail'))),
  },
  {
    path,
    m: 'pageList4SendSetSupplier',
    answer(call) {
      checkRight(call, orders, 'getDefaultSupplier')
      // The supplier is written straight to the stored lines. `gIds` holds keys in the form of
      // `keyOf`, and an empty one means all waiting lines.
      for (const { line } of waitingLines(call, orders)) {
        if (isIn(call.fields.gIds, keyOf(line)) && growers) line.supplierDTO = named(growers.id, growers.name)
      }
    },
  },
  list(`${user}/suppliers`, 'suppliers', ({ fields }) => supplierOffers(fields.pid), {
    m: 'getGoodsSupplier',
  }),
]
