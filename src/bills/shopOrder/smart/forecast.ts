import { readNumber } from '@/core/pure/numbers'
import type { Named } from '@/bill-common/family'
import type { Header } from '../record'
import type { DayMoney } from './days'

/** A reason to order more or less, in whole percent. */
export interface Influence {
  name: string
  count: number
  /** True: increases the order. False: reduces it. */
  grows: boolean
}

const weatherFields = {
  晴朗: 'sunnyDayCount',
  阴天: 'cloudyDayCount',
  刮风: 'windyCount',
  下雨: 'rainCount',
  雾霾: 'smogCount',
  下雪: 'snowingCount',
} as const

type Ranges<Value> = Record<'sameCompare' | 'ringCompare' | 'orderBeforeDay', Value>

/** A store's saved settings. Percentages are signed. */
export interface SmartPlan
  extends
    Named,
    Partial<Record<(typeof weatherFields)[keyof typeof weatherFields], number>>,
    Partial<Ranges<string>> {
  referenceCycle?: number
  forecastAvailable?: number
  otherFactor?: string
  otherFactorCount?: number
}

/** The settings of a forecast. Changing one discards the calculated figures. */
export interface Settings extends Ranges<boolean> {
  house: Named
  plan: Named
  checkDate?: number
  arriveDate?: number | ''
  /** The number of past days to look at. */
  referenceCycle: number
  /** The number of days that the goods have to last. */
  forecastAvailable: number
  weathers: Influence[]
  /** The name of the expected weather. */
  weather: string
  otherFactor: Influence
}

const influenceOf = (name: string, percents: unknown): Influence => {
  const count = readNumber(percents)
  return { name, count: Math.abs(count), grows: count > 0 }
}

export const settingsOf = (plan: SmartPlan): Omit<Settings, 'house' | 'checkDate' | 'arriveDate'> => ({
  plan: { id: plan.id, name: plan.name },
  referenceCycle: plan.referenceCycle || 21,
  forecastAvailable: plan.forecastAvailable || 1,
  sameCompare: plan.sameCompare === '1',
  ringCompare: plan.ringCompare === '1',
  orderBeforeDay: plan.orderBeforeDay === '1',
  weathers: Object.entries(weatherFields).map(([name, field]) => influenceOf(name, plan[field])),
  weather: '',
  otherFactor: influenceOf(plan.otherFactor ?? '', plan.otherFactorCount),
})

export const newSettings = ({ businessDate, arriveDate }: Header): Settings => ({
  ...{ house: {}, checkDate: businessDate, arriveDate },
  ...settingsOf({ sameCompare: '1', ringCompare: '1', orderBeforeDay: '1' }),
})

export const noCalculation = { reference: 0, estimate: 0, isFixed: false, isCalculated: false }
export const noHistory = { hisMoneyTotal: 0, hisMoneyAvg: 0, hisData: [] as DayMoney[] }
export const noDays = {
  ...{ estimateDayList: [] as DayMoney[], dayMoneyTotal: 0, dayMoneyAvg: 0 },
  isFixed: false,
}

/** A store's turnover, in whole yuan. */
export const newTurnover = () => ({
  /** True: uses the turnover of another store. */
  checkOtherShop: false,
  otherShop: {} as Named,
  /** `reference` is the server's figure, `estimate` the user's, which can't be typed while `isFixed`. */
  ...noCalculation,
  ...noDays,
  ...noHistory,
})

export type Turnover = ReturnType<typeof newTurnover>

export const expectedWeather = ({ weathers, weather }: Settings) =>
  weathers.find(({ name }) => name === weather)

export const percentsOf = (influence?: Influence): number =>
  influence ? readNumber(influence.count) * (influence.grows ? 1 : -1) : 0

/** Returns why a forecast can't be calculated yet; undefined if it can. */
export function missingSetting(settings: Settings, turnover: Turnover): string | undefined {
  const { house, plan, sameCompare, ringCompare, orderBeforeDay, otherFactor } = settings
  const weather = expectedWeather(settings)
  if (!house.id) return '请选择仓库！'
  if (!plan.id) return '请选择智能订货方案！'
  if (!sameCompare && !ringCompare && !orderBeforeDay) return '至少选择一种预估范围！'
  if (weather && percentsOf(weather) + percentsOf(otherFactor) < -100) {
    return '天气,其它因素影响量之和不能小于-100%！'
  }
  if (turnover.checkOtherShop && !turnover.otherShop.id) return '请选择要参考的其他门店！'
  return undefined
}
