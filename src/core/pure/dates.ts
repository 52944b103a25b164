const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

const two = (value: number) => String(value).padStart(2, '0')

/** A date, or its timestamp in milliseconds, which old servers send as text. */
type Time = Date | number | string
type DateOrText = Date | string

function dayText(date: Date, [year, month, day]: readonly [string, string, string]): string {
  return `${date.getFullYear()}${year}${two(date.getMonth() + 1)}${month}${two(date.getDate())}${day}`
}

const HYPHENS = ['-', '-', ''] as const
const SLASHES = ['/', '/', ''] as const
const CHINESE = ['年', '月', '日'] as const

const minuteText = (date: Date) => `${two(date.getHours())}:${two(date.getMinutes())}`
const secondText = (date: Date) => `${minuteText(date)}:${two(date.getSeconds())}`

export const isTimeValue = (value: unknown): value is number | `${number}` =>
  typeof value === 'number' || (typeof value === 'string' && /^\d{13}$/.test(value))

/** Reads text as local time. JavaScript reads dates with hyphens as UTC, hence the slashes. */
function dateOf(time: Time): Date {
  if (isTimeValue(time)) return new Date(Number(time))
  return new Date(typeof time === 'string' ? time.replace(/-/g, '/') : time)
}

export const newDate = (date?: Time | null): Date => (date ? dateOf(date) : new Date())

/**
 * Returns the current time, never on a whole second. Date pickers give whole seconds only, so the
 * milliseconds identify a new bill whose response was lost.
 */
export function thisMoment(): number {
  const now = Date.now()
  return now % 1000 ? now : now + 1
}

export function setDate(time: Time = Date.now(), format?: string): string {
  const date = dateOf(time)
  if (format === '年月日') return dayText(date, CHINESE)
  return dayText(date, format === 'ios' ? SLASHES : HYPHENS)
}

export function setDateTime(time: Time = Date.now(), format?: string): string {
  const date = dateOf(time)
  switch (format) {
    case '年月日':
      return `${dayText(date, CHINESE)} ${secondText(date)}`
    case '年月日时分':
      return `${dayText(date, CHINESE)} ${minuteText(date)}`
    case '时分':
      return `${dayText(date, HYPHENS)} ${minuteText(date)}`
    default:
      return `${dayText(date, HYPHENS)} ${secondText(date)}`
  }
}

export function timestampToTime(time?: Time): string {
  return setDateTime(time)
}

/** The current time, without leading zeros. */
export function getCurrentTime(): string {
  const now = new Date()
  return [now.getHours(), now.getMinutes(), now.getSeconds()].join(':')
}

export function getDateWeek(date: Date): string {
  return `星期${'日一二三四五六'.charAt(date.getDay())}`
}

export function getCurrentMonthFirst(): string {
  const now = new Date()
  return setDate(new Date(now.getFullYear(), now.getMonth(), 1))
}

export function getCurrentMonthLast(): string {
  const now = new Date()
  return setDate(new Date(now.getFullYear(), now.getMonth() + 1, 0))
}

function addDays(date: Date, days: number): Date {
  const result = new Date(date)
  result.setDate(result.getDate() + days)
  return result
}

export function getCustomDate(days: number): Date {
  return addDays(new Date(), days)
}

export function getCustomAssignDate(date: DateOrText, days: number): Date {
  return addDays(newDate(date), days)
}

/** The date's calendar day with the current time, to the second. */
export function getCustomerDateAndCurrentTime(date: Date): Date {
  const now = new Date()
  const result = new Date(date)
  result.setHours(now.getHours(), now.getMinutes(), now.getSeconds(), 0)
  return result
}

/** The date's calendar day with a time written as "08:30". */
export function getCustomerDateAndTime(date: Date, time: string): Date {
  return newDate(`${setDate(date)} ${time}`)
}

/** Whether `end` is at most `days` after `start`, and not before it. */
export function compareDateRange(start: DateOrText, end: DateOrText, days = 0): boolean {
  const from = newDate(start)
  const to = newDate(end)
  return to >= from && to <= addDays(from, days)
}

/** Whether `a` is the same time as `b` or later; with `strict`, only later. */
export function compareDate(a: DateOrText, b: DateOrText, strict = false): boolean {
  return strict ? newDate(a) > newDate(b) : newDate(a) >= newDate(b)
}

/** The same day some months later at 00:00; the month's last day if the month is too short. */
export function addMonth(date = new Date(), months = 1): Date {
  const month = date.getMonth() + months
  const lastDay = new Date(date.getFullYear(), month + 1, 0).getDate()
  return new Date(date.getFullYear(), month, Math.min(date.getDate(), lastDay))
}

export const ms2m = (ms: number) => Math.floor(ms / MINUTE)
export const ms2d = (ms: number) => ms / DAY
export const h2ms = (hours: number) => Math.floor(hours * HOUR)
export const d2ms = (days: number) => Math.floor(days * DAY)
