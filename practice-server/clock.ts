/** The time zone of the users, and of all dates in requests; the machine's own may differ. */
export const timeZone = 'Asia/Shanghai'
const offset = { text: '+08:00', ms: 8 * 3_600_000 }

export const DAY = 86_400_000

/** The server stores dates to the second. */
export const toSecond = (time: number) => Math.floor(time / 1000) * 1000

export const now = () => toSecond(Date.now())
export const daysAgo = (days: number) => now() - days * DAY

/** Reads "2024-03-05 18:30", "2024-03-05", or milliseconds as text. */
export function timeOf(text: unknown): number {
  if (/^\d+$/.test(String(text))) return Number(text)
  const [day, time = '00:00'] = String(text).split(' ')
  const found = Date.parse(`${day}T${time}${offset.text}`)
  if (Number.isNaN(found)) throw new RangeError(`no date: ${String(text)}`)
  return found
}

/** Returns the day of a time, such as "2024-03-05". */
export const dayOf = (time: number): string => new Date(time + offset.ms).toISOString().slice(0, 10)

/** Returns the start of today, or of the day `days` later. */
export const midnight = (days = 0): number => timeOf(dayOf(daysAgo(-days)))
