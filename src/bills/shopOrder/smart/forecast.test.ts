import { beforeEach, expect, it } from 'vitest'
import { store } from '@/core/state/store'
import { newDays, pastDays, sumUp } from './days'
import { beginGoods, followShare, type DishEstimate } from './estimates'
import { explain } from './explanation'
import {
  missingSetting,
  newSettings,
  newTurnover,
  settingsOf,
  type Settings,
  type Turnover,
} from './forecast'

beforeEach(() => store.SETSTATE({ sysPointSize: 2 }))

const MONDAY = new Date(2023, 4, 8, 9).getTime()

it.each([
  [[1000, 2000, 600], 3600, 1800],
  [[1000, 0, 600], 1600, 1600],
  [[0, 0, 500], 500, 0],
  [[1000, 2001, 0], 3001, 1501],
])('adds up the days %o, where the last amount is the safety margin', (moneys, total, average) => {
  const days = newDays(MONDAY, 2).map((day, index) => ({ ...day, money: moneys[index] }))
  expect(days.map(({ rq }) => rq)).toEqual(['2023-05-08', '2023-05-09', '安全额'])
  expect(sumUp(days)).toEqual({ total, average })
})

it('shows the days before an order, but not the day of the order', () => {
  const known = [
    { rq: '2023-05-08', money: 9 },
    { rq: '2023-05-06', money: 10.005 },
  ]
  expect(pastDays(MONDAY, 2, known)).toEqual([
    { rq: '2023-05-07', money: '--' },
    { rq: '2023-05-06', money: 10.01 },
  ])
})

it.each([
  [0.35, 2000, 1],
  [1.5, 3000, 5],
  [1.1, 10000, 11],
  ['', 3000, 0],
])('calculates portions from %s per thousand yuan of %i', (customFoodThousandCount, turnover, portions) => {
  const dish: DishEstimate = { customFoodThousandCount }
  followShare(dish, turnover)
  expect(dish).toMatchObject({ foodReckonCount: portions, foodCustomCount: portions })
})

it('starts at 0 for negative estimates, and clears prices without an amount', () => {
  expect(beginGoods({ reckonCount: -3, busUnitAmount: 0, consultMoney: 7 })).toMatchObject({
    ...{ customCount: 0, consultMoney: 0, consultPrice: 0 },
  })
})

const settings = (fields: Partial<Settings> = {}): Settings => ({
  ...newSettings({ businessDate: MONDAY }),
  ...{ house: { id: 'h' }, plan: { id: 'p' }, forecastAvailable: 2 },
  ...fields,
})
const turnover = (fields: Partial<Turnover> = {}): Turnover => ({ ...newTurnover(), ...fields })

const rainy = { ...settingsOf({ rainCount: -60 }), weather: '下雨' }
const other = (count: number) => ({ name: '', count, grows: false })

it.each<[Partial<Settings>, Partial<Turnover>, string | undefined]>([
  [{ house: {}, plan: {} }, {}, '请选择仓库！'],
  [{ plan: {} }, {}, '请选择智能订货方案！'],
  [{ sameCompare: false, ringCompare: false, orderBeforeDay: false }, {}, '至少选择一种预估范围！'],
  [{ weathers: rainy.weathers, weather: '下雨', otherFactor: other(40) }, {}, undefined],
  [
    { weathers: rainy.weathers, weather: '下雨', otherFactor: other(41) },
    {},
    '天气,其它因素影响量之和不能小于-100%！',
  ],
  [{ otherFactor: other(150) }, {}, undefined],
  [{}, { checkOtherShop: true }, '请选择要参考的其他门店！'],
])('requires more than %o and %o', (given, asked, reason) => {
  expect(missingSetting(settings(given), turnover(asked))).toBe(reason)
})

it('explains a forecast in words', () => {
  const influenced = settings({
    weathers: settingsOf({ rainCount: -10 }).weathers,
    weather: '下雨',
    otherFactor: { name: '节日', count: 5, grows: true },
  })
  expect(explain(influenced, turnover({ reference: 3500, estimate: 3500 }))).toBe(
    '预订2023年05月08日（周一）、2023年05月09日（周二）的品项，' +
      '以前3周的每周一的营业数据、前21天的所有营业数据、订货前一天营业数据之和作为参考，' +
      '预计可用2天，参考营业额3500元，预估营业额3500元，可能会受下雨天影响，减少预估总量10%的订货量，' +
      '受到其它因素“节日”影响，预估总量增加5%的订货量。',
  )
})

it.each<[Partial<Settings>, string]>([
  [{ sameCompare: false, ringCompare: false }, '的品项，订货前一天营业数据，作为参考，'],
  [{ sameCompare: false, orderBeforeDay: false }, '的品项，前21天的所有营业数据之和作为参考，'],
  [{ ringCompare: false, orderBeforeDay: false }, '的品项，以前3周的每周一的营业数据作为参考，'],
])('names the past days that %o is based on', (ranges, part) => {
  const sentence = explain(settings(ranges), turnover({ reference: 10, estimate: 12 }))
  expect(sentence).toContain(part)
  expect(sentence).toContain('预估营业额已手工修改为12元。')
})
