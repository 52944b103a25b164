import { businessTypesOf } from '@/bill-common/j4/lookups'
import { setDateTime } from '@/core/pure/dates'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { liveLines, type House } from '@/bill-common/lines'
import type { LookupPaging } from '@/bill-common/popups/lookUp'
import { refuse } from '@/bill-common/refuse'
import { callApi, $qyHttp, shopUrl, userUrl } from '@/server'
import { showAlert, fallBackTo } from '@/ui/messages'
import { refusalOf } from '@/core/pure/envelope'
import type { Bill, Header, Line } from './record'

// What the screens of an order ask the server for, beside the order itself.

export const findOrderShops = (keyword: string | null): Promise<Named[]> =>
  findEntries('shops', userUrl('/shops'), { m: 'list4ShopOrderBill4Edit', keyword })

export const findOrderTypes = businessTypesOf({ m: 'list4ShopOrderBill' })

export const findOrderPlans = (keyWord: string | null, shopId?: string): Promise<Named[]> =>
  findEntries('orderGoodsPlans', userUrl('/orderGoodPlans', shopId), { keyWord })

/** The warehouses that a store orders for. */
export const findOwnHouses = (shopId = ''): Promise<House[]> =>
  callApi<{ shops?: House[] }>('j4common.getHouseBylist4ShopOrderBill', shopId).then(
    ({ shops }) => shops ?? [],
  )

/** The plan by which the centre supplies a store, or else the first one that the store has. */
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

/** When the goods of a plan arrive. */
export const findArrival = ({ orderGoodsPlanDTO, businessDate, shopDTO }: Header): Promise<number> =>
  callApi<number>('shopOrderBill.getArrivalDate', orderGoodsPlanDTO?.id ?? '', {
    data: { businessDateStart: setDateTime(businessDate, '时分'), shopId: shopDTO?.id },
  })

/** What the plan allows of some goods; nothing is known while that can't be read. */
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

/** Who can deliver the goods of a line. */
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

/** Whether all these goods can be ordered on another date. A server that can't tell says why, and accepts it. */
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

/** Which of these goods can't be ordered on another date. The server only says whether all can. */
async function findInvalid(bill: Bill, businessDate: number, ids: GoodsId[]): Promise<GoodsId[]> {
  if (await areAllValid(bill, businessDate, ids)) return []
  if (ids.length === 1) return ids
  const middle = Math.ceil(ids.length / 2)
  return [
    ...(await findInvalid(bill, businessDate, ids.slice(0, middle))),
    ...(await findInvalid(bill, businessDate, ids.slice(middle))),
  ]
}

/** The stored lines that can still be ordered on another date. */
const findRemaining = ({ id, header }: Bill, businessDate: number): Promise<Line[]> =>
  $qyHttp
    .requestPut<{ shopOrderBills?: { details?: Line[] | null }[] }>({
      url: shopUrl(`/shoporders/${encodeURIComponent(id)}/`, header.shopDTO?.id),
      query: { userId: store.loginer.loginerId, m: 'getMBDetailList4ModifyWorkDate' },
      data: { businessDate, id: header.id },
      reads: true,
    })
    .then(({ shopOrderBills: [bill] = [] }) => bill?.details ?? refuse('请求失败！', 'fail'))

/** The goods that have to go for another date. Of those that are stored the server knows by itself. */
export async function findLost(bill: Bill, businessDate: number): Promise<GoodsId[]> {
  const stored = goodsOf(bill.lines.filter(({ id }) => id))
  const added = goodsOf(liveLines(bill.lines)).filter((id) => !stored.includes(id))
  const remaining = stored.length ? goodsOf(await findRemaining(bill, businessDate)) : []
  return [
    ...stored.filter((id) => !remaining.includes(id)),
    ...(await findInvalid(bill, businessDate, added)),
  ]
}

/** Goods that the centre adds to orders, by order. */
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

/** A bare text; an empty one arrives as a record without fields. */
const textOf = (answer: unknown): string => (typeof answer === 'string' ? answer : '')

/** The names of goods that the orders hold twice: typed by hand, and attached. */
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

/** The question about orders with goods without a price. */
export const findUnpriced = (ids: readonly string[]): Promise<string> =>
  $qyHttp
    .requestGet<unknown>({
      url: shopUrl('/shoporders'),
      data: { m: 'getBill4MoneyIsZero', billIds: ids.join(',') },
    })
    .then(textOf)
