import { setDateTime } from '@/core/pure/dates'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { Named } from '@/bill-common/family'
import { findEntries } from '@/bill-common/findEntries'
import { $qyHttp, shopUrl, userUrl } from '@/server'
import type { Header } from '../record'
import type { DayMoney } from './days'
import type { Chosen, DishEstimate, GoodsEstimate } from './estimates'
import { expectedWeather, percentsOf, type Settings, type SmartPlan, type Turnover } from './forecast'

export const findForecastHouses = (keyword: string | null, shopId?: string): Promise<Named[]> =>
  findEntries('shops', userUrl('/houses', shopId), { m: 'list4ShopOrderBill', keyword })

export const findSmartPlans = (
  keyWord: string | null,
  shopId?: string,
  { id = '' }: Named = {},
): Promise<SmartPlan[]> =>
  findEntries('smartOrderPlans', userUrl('/orderGoodPlans', shopId), {
    m: 'getSmartOrderPlans',
    keyWord,
    houseId: id,
  })

export const findOtherShops = (keyword: string | null, shopId?: string): Promise<Named[]> =>
  findEntries('shops', userUrl('/shops', shopId), { m: 'list4SmartOrderBill', keyword })

/** All requests of a forecast use this address. Only the last one changes data. */
const ask = <Answer>(m: string, data: object, reads = true): Promise<Answer> =>
  $qyHttp.requestPut<Answer>({
    url: shopUrl('/shoporders'),
    query: { userId: store.loginer.loginerId, m },
    data,
    reads,
  })

const periodOf = (shopId: string | undefined, { house, checkDate, referenceCycle }: Settings) => ({
  shopId,
  houseId: house.id,
  orderDate: setDateTime(checkDate),
  referenceCycle,
})

const rangesOf = ({ sameCompare, ringCompare, orderBeforeDay, plan }: Settings) => ({
  sameCompare: Number(sameCompare),
  ringCompare: Number(ringCompare),
  orderBeforeDay: Number(orderBeforeDay),
  planId: plan.id,
})

export const findReference = (shopId: string | undefined, settings: Settings): Promise<number> =>
  ask<{ count?: number }>('getSaleMoney', { ...periodOf(shopId, settings), ...rangesOf(settings) }).then(
    ({ count }) => readNumber(count),
  )

export const findHistory = (shopId: string | undefined, settings: Settings): Promise<DayMoney[]> =>
  ask<{ smartAverDayMoneys?: DayMoney[] }>('getAverDaySaleMoney', periodOf(shopId, settings)).then(
    ({ smartAverDayMoneys }) => smartAverDayMoneys ?? [],
  )

/** Returns the content that describes a forecast. The figures already include the turnover of another store. */
export const forecastOf = (
  { shopDTO, orderGoodsPlanDTO, urgentFlag }: Header,
  settings: Settings,
  { reference, estimate }: Turnover,
) => ({
  ...periodOf(shopDTO?.id, settings),
  ...rangesOf(settings),
  orderPlanId: orderGoodsPlanDTO?.id,
  refMoney: reference,
  recMoney: readNumber(estimate),
  expressFlag: urgentFlag ? 1 : 0,
  date: settings.forecastAvailable,
})

export type Forecast = ReturnType<typeof forecastOf>

export const findDishEstimates = (forecast: Forecast): Promise<DishEstimate[]> =>
  ask<{ smartOrderFoods?: DishEstimate[] }>('pageFoodList', forecast).then(
    ({ smartOrderFoods }) => smartOrderFoods ?? [],
  )

export const findGoodsEstimates = (forecast: Forecast): Promise<GoodsEstimate[]> =>
  ask<{ smartOrderGoods?: GoodsEstimate[] }>('pageGoodsList', forecast).then(
    ({ smartOrderGoods }) => smartOrderGoods ?? [],
  )

/** Returns the content from which the server makes the lines. */
export const generationOf = (
  forecast: Forecast,
  settings: Settings,
  { estimateDayList }: Turnover,
  chosen: Chosen,
) => ({
  influence: percentsOf(expectedWeather(settings)) / 100,
  otherInf: percentsOf(settings.otherFactor) / 100,
  infName: settings.weather,
  otherInfName: settings.otherFactor.name,
  ...forecast,
  averDay: estimateDayList.map(({ rq, money }) => ({ rq, money })),
  ...chosen,
})

export type Generation = ReturnType<typeof generationOf>

interface OrderContent {
  details?: unknown
  detailAdd?: unknown
  detailMdf?: unknown
  detailDel?: unknown
}

/** Has the server replace the lines of an order, or create an order if the header has no id. */
export const generateOrder = (
  { details: _all, detailAdd: _added, detailMdf: _edited, detailDel: _removed, ...mobileBill }: OrderContent,
  generation: Generation,
): Promise<{ storeBills: { id?: string }[] }> =>
  ask<{ shopOrderBills?: { id?: string }[] }>(
    'getSmartOrderDetails',
    { ...generation, mobileBill },
    false,
  ).then(({ shopOrderBills }) => ({ storeBills: shopOrderBills ?? [] }))

/** The forecast from which an order was made. */
export interface Basis {
  houseName?: string
  recMoney?: number
  averDays?: DayMoney[] | null
  /** HTML texts. */
  smartGoodsMemo?: string
  smartPlanMemo?: string
}

export const findBasis = async (billId: string): Promise<Basis> => {
  const [basis = {}] = await findEntries<Basis>('basis', shopUrl(`/shoporders/orderId/${billId}`))
  return basis
}
