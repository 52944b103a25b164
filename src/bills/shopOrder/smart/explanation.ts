import { getCustomAssignDate, setDate } from '@/core/pure/dates'
import { expectedWeather, type Influence, type Settings, type Turnover } from './forecast'

const weekday = (date: Date) => '日一二三四五六'.charAt(date.getDay())

const change = ({ grows }: Influence) => (grows ? '增加' : '减少')

/** Explains in a sentence how a forecast was calculated. */
export function explain(settings: Settings, { reference, estimate }: Turnover): string {
  const { checkDate, forecastAvailable, referenceCycle, otherFactor } = settings
  const { sameCompare, ringCompare, orderBeforeDay } = settings
  const first = new Date(checkDate ?? Date.now())
  const dates = Array.from({ length: forecastAvailable }, (_day, index) => getCustomAssignDate(first, index))
  const weather = expectedWeather(settings)

  const past = [
    sameCompare && `以前${Math.floor(referenceCycle / 7)}周的每周${weekday(first)}的营业数据`,
    ringCompare && `前${referenceCycle}天的所有营业数据`,
  ].filter(Boolean)
  const dayBefore = past.length ? '、订货前一天营业数据之和' : '订货前一天营业数据，'
  const sumOfRange = ringCompare ? '之和' : ''

  return [
    `预订${dates.map((date) => `${setDate(date, '年月日')}（周${weekday(date)}）`).join('、')}的品项，`,
    past.join('、'),
    orderBeforeDay ? dayBefore : sumOfRange,
    `作为参考，预计可用${forecastAvailable}天，参考营业额${reference}元，`,
    `预估营业额${reference === estimate ? '' : '已手工修改为'}${estimate}元`,
    weather && weather.count > 0
      ? `，可能会受${weather.name}天影响，${change(weather)}预估总量${weather.count}%的订货量`
      : '',
    otherFactor.count > 0
      ? `，受到其它因素“${otherFactor.name}”影响，预估总量${change(otherFactor)}${otherFactor.count}%的订货量`
      : '',
    '。',
  ].join('')
}
