export type DatePickerType = 'datetime' | 'date' | 'year-month' | 'time'

const units = ['年', '月', '日', '时', '分'] as const

/** The columns of each type, as indexes into `Parts`. */
const places: Record<DatePickerType, readonly number[]> = {
  datetime: [0, 1, 2, 3, 4],
  date: [0, 1, 2],
  'year-month': [0, 1],
  time: [3, 4],
}

/** Year, month (from 1), day, hour and minute. */
type Parts = [number, number, number, number, number]

const partsOf = (date: Date): Parts => [
  date.getFullYear(),
  date.getMonth() + 1,
  date.getDate(),
  date.getHours(),
  date.getMinutes(),
]

const dateOf = ([year, month, day, hour, minute]: Parts) => new Date(year, month - 1, day, hour, minute)

const at = (parts: readonly number[], place: number) => parts[place] ?? 0

const clamp = (value: number, [low, high]: readonly [number, number]) => Math.min(Math.max(value, low), high)

/**
 * Returns the columns to choose from, and the date moved into the allowed range. The earliest or latest
 * date limits a column only while all columns before it show the values of that date.
 */
export function dateColumns(date: Date, type: DatePickerType, earliest: Date, latest: Date) {
  const parts = partsOf(date)
  const first = partsOf(earliest)
  const last = partsOf(latest)
  const limited = type !== 'time'
  let [atFirst, atLast] = [limited, limited]

  const columns = units.map((unit, place) => {
    const daysInMonth = new Date(parts[0], parts[1], 0).getDate()
    const [low = 0, high = 0] =
      [
        [parts[0], parts[0]],
        [1, 12],
        [1, daysInMonth],
        [0, 23],
        [0, 59],
      ][place] ?? []
    const range = [atFirst ? at(first, place) : low, atLast ? at(last, place) : high] as const
    const value = clamp(at(parts, place), range)
    parts[place] = value
    atFirst &&= value === first[place]
    atLast &&= value === last[place]
    return Array.from({ length: range[1] - range[0] + 1 }, (_, index) => ({
      text: `${String(range[0] + index).padStart(2, '0')}${unit}`,
      value: range[0] + index,
    }))
  })

  return {
    date: dateOf(parts),
    columns: places[type].map((place) => columns[place] ?? []),
    values: places[type].map((place) => at(parts, place)),
  }
}

/** Returns the date with the values of the shown columns. A day that the month doesn't have becomes its last day. */
export function withValues(date: Date, type: DatePickerType, values: readonly number[]): Date {
  const parts = partsOf(date)
  places[type].forEach((place, index) => (parts[place] = at(values, index)))
  parts[2] = Math.min(parts[2], new Date(parts[0], parts[1], 0).getDate())
  return dateOf(parts)
}
