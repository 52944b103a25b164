import { businessTypesOf } from '@/bill-common/j4/lookups'
import { setDateTime } from '@/core/pure/dates'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { liveLines, type House } from '@/bill-common/lines'
import type { LookupPaging } from '@/ui/popups/lookUp'
import { refuse } from '@/bill-common/refuse'
import { callApi, $qyHttp, shopUrl, userUrl } from '@/server'
import { showAlert, fallBackTo } from '@/ui/messages'
import { refusalOf } from '@/core/pure/envelope'
import type { Bill, Header, Line } from './record'

// Requests of the order screens, other than those for the order itself.

export const findOrderShops = (keyword: string | null): Promise<Named[]> =>
  findEntries('shops', userUrl('/shops'), { m: 'list4ShopOrderBill4Edit', keyword })

export const findOrderTypes = businessTypesOf({ m: 'list4ShopOrderBill' })

export const findOrderPlans = (keyWord: string | null, shopId?: string): Promise<Named[]> =>
  findEntries('orderGoodsPlans', userUrl('/orderGoodPlans', shopId), { keyWord })

/** Finds the warehouses for which a store can order. */
export const findOwnHouses = (shopId = ''): Promise<House[]> =>
  callApi<{ shops?: House[] }>('j4common.getHouseBylist4ShopOrderBill', shopId).then(
    ({ shops }) => shops ?? [],
  )

/** Finds the plan by which the centre supplies a store; without one, the store's first plan. */
export async function findUsualPlan(shopId?: string): Promise<Named | undefined> {
  type Relations = { distributionRelations?: { orderGoodsPlan?: Named }[] }
  const url = shopUrl('/distributionRelation', shopId)
  const relation = await $qyHttp.requestGet<Relations>({ url, autoErrorMsg: false }).then(
    ({ distributionRelations = [] }) => distributionRelations[0]?.orderGoodsPlan,
    () => undefined,
  )
  if (relation?.id) return relation
  const [first] = await findOrderPlans(null, shopId)
  return first
}

/** Returns the day on which goods ordered by this plan arrive. */
export const findArrival = ({ orderGoodsPlanDTO, businessDate, shopDTO }: Header): Promise<number> =>
  callApi<number>('shopOrderBill.getArrivalDate', orderGoodsPlanDTO?.id ?? '', {
    data: { businessDateStart: setDateTime(businessDate, '时分'), shopId: shopDTO?.id },
  })

/** Reads a plan's limits for the goods of a line. Returns {} if they can't be read. */
export const findLimits = (
  { goodsDTO }: Line,
  { shopDTO, orderGoodsPlanDTO }: Header,
): Promise<Partial<Line>> => {
  if (!shopDTO?.id || !orderGoodsPlanDTO?.id) return Promise.resolve({})
  return $qyHttp
    .requestGet<{ rondAndMins?: Line[] }>({
      url: shopUrl(`/shoporders/rondAndMin/${goodsDTO?.id}/orderPlanId/${orderGoodsPlanDTO.id}`, shopDTO.id),
      loading: false,
      autoErrorMsg: false,
    })
    .then(
      ({ rondAndMins: [limits] = [] }) =>
        limits && {
          maxOrder: readNumber(limits.maxOrder),
          minOrder: readNumber(limits.minOrder),
          rounding: readNumber(limits.rounding),
          must: limits.must,
        },
    )
    .then((limits) => limits ?? {})
    .catch(fallBackTo({}))
}

/** Finds the suppliers that can deliver the goods of a line. */
export const findDirectSuppliers = (
  { goodsDTO, sendGoodPlanDetailId }: Line,
  shopId: string | undefined,
  searchText: string | null,
  paging: LookupPaging,
): Promise<Named[]> =>
  callApi<{ suppliers?: Named[] }>('shopOrderBill.getDirectGoodsSupplier', shopId ?? '', {
    data: { ...paging, searchText, pid: goodsDTO?.id, sendGoodsId: sendGoodPlanDetailId },
  }).then(({ suppliers }) => suppliers ?? [])

type GoodsId = string | undefined

const goodsOf = (lines: readonly Line[]): GoodsId[] => [...new Set(lines.map(({ goodsDTO }) => goodsDTO?.id))]

/**
 * Returns whether all these goods can be ordered on another date. If the server fails to check that, it shows its
 * message and counts as yes.
 */
async function areAllValid({ header }: Bill, businessDate: number, ids: GoodsId[]): Promise<boolean> {
  if (!ids.length) return true
  try {
    await $qyHttp.requestPost({
      url: userUrl('/shoporderdetails', header.shopDTO?.id),
      query: { m: 'validBill' },
      data: {
        businessDate,
        urgentFlag: header.urgentFlag,
        details: ids.map((id) => ({ goodsDTO: { id } })),
        orderGoodsPlanDTO: header.orderGoodsPlanDTO,
      },
      reads: true,
      autoErrorMsg: false,
    })
    return true
  } catch (failure) {
    const { entity, message = '' } = refusalOf(failure)
    if (entity === 'ShopOrderBillDetailDTO') return false
    await showAlert({ message })
    return true
  }
}

export const isDateValid = (bill: Bill, businessDate: number): Promise<boolean> =>
  areAllValid(bill, businessDate, goodsOf(liveLines(bill.lines)))

/**
 * Returns the goods that can't be ordered on another date. The server only tells whether all can, so the list is
 * halved until they are found.
 */
async function findInvalid(bill: Bill, businessDate: number, ids: GoodsId[]): Promise<GoodsId[]> {
  if (await areAllValid(bill, businessDate, ids)) return []
  if (ids.length === 1) return ids
  const middle = Math.ceil(ids.length / 2)
  return [
    ...(await findInvalid(bill, businessDate, ids.slice(0, middle))),
    ...(await findInvalid(bill, businessDate, ids.slice(middle))),
  ]
}

/** Finds the stored lines that can still be ordered on another date. */
const findRemaining = ({ id, header }: Bill, businessDate: number): Promise<Line[]> =>
  $qyHttp
    .requestPut<{ shopOrderBills?: { details?: Line[] | null }[] }>({
      url: shopUrl(`/shoporders/${encodeURIComponent(id)}/`, header.shopDTO?.id),
      query: { userId: store.loginer.loginerId, m: 'getMBDetailList4ModifyWorkDate' },
      data: { businessDate, id: header.id },
      reads: true,
    })
    .then(({ shopOrderBills: [bill] = [] }) => bill?.details ?? refuse('请求失败！', 'fail'))

/** Returns the goods that can't be ordered on another date. For stored lines, one request finds them all. */
export async function findLost(bill: Bill, businessDate: number): Promise<GoodsId[]> {
  const stored = goodsOf(bill.lines.filter(({ id }) => id))
  const added = goodsOf(liveLines(bill.lines)).filter((id) => !stored.includes(id))
  const remaining = stored.length ? goodsOf(await findRemaining(bill, businessDate)) : []
  return [
    ...stored.filter((id) => !remaining.includes(id)),
    ...(await findInvalid(bill, businessDate, added)),
  ]
}

/** Goods that the centre attaches to one order. */
export interface AttachedLines {
  sysbillCode?: string
  details?: Line[] | null
}

export const findAttachedOf = ({ header }: Bill): Promise<Line[]> =>
  findEntries(
    'shopOrderBillDetails',
    shopUrl(
      `/shoporders/assistantGoods/${header.id}/orderPlanId/${header.orderGoodsPlanDTO?.id}`,
      header.shopDTO?.id,
    ),
  )

export const findAttachedOfAll = (ids: readonly string[]): Promise<AttachedLines[]> =>
  $qyHttp
    .requestPost<{ shopOrderBills?: AttachedLines[] }>({
      url: shopUrl('/shoporders/assistantGoods'),
      data: ids,
      reads: true,
    })
    .then(({ shopOrderBills }) => shopOrderBills ?? [])

/** Reads a plain text answer. An empty one arrives as an object without fields. */
const textOf = (answer: unknown): string => (typeof answer === 'string' ? answer : '')

/** Finds the names of goods that the orders have twice: ordered by hand and attached. */
export const findRepeated = (ids: readonly string[]): Promise<string> =>
  $qyHttp
    .requestPut<unknown>({
      url: shopUrl(`/shoporders/users/${store.loginer.loginerId}`),
      query: { m: 'checkAttachGoodsRepeat' },
      data: ids,
      reads: true,
      autoErrorMsg: false,
    })
    .then(textOf)
    .catch(fallBackTo(''))

/** Returns the question about goods without a price; "" if all have one. */
export const findUnpriced = (ids: readonly string[]): Promise<string> =>
  $qyHttp
    .requestGet<unknown>({
      url: shopUrl('/shoporders'),
      data: { m: 'getBill4MoneyIsZero', billIds: ids.join(',') },
    })
    .then(textOf)
