import { toFixedParseNumber } from '@/core/pure/numbers'
import type { ReportRecord } from '@/core/pure/reportCatalogue'
import { store } from '@/core/state/store'

export type ReportRow = Record<string, unknown>

export interface ReportColumn {
  /** The row field that the column shows. */
  code: string
  name: string
  selected: boolean
  sum: boolean
  /** Number of decimals. This field and the next two come from the report catalogue, not from the server. */
  decimal?: number
  type?: 'image'
  width?: number
}

/** Adds the formats from the report catalogue to the columns. */
export function withLooks(columns: readonly ReportColumn[], record: ReportRecord): ReportColumn[] {
  const { columnCount, columnPrice = [], columnImage = [], columnWidth = {} } = record
  const looksOf = (code: string): Partial<ReportColumn> => {
    if (columnCount.includes(code)) return { decimal: store.sysPointSize }
    if (columnPrice.includes(code)) return { decimal: store.sysMoneyPointSize }
    return columnImage.includes(code) ? { type: 'image' } : {}
  }
  return columns.map((column) => ({ ...column, ...looksOf(column.code), width: columnWidth[column.code] }))
}

/** Returns the first wanted column that is visible, else the first visible one. */
export function frozenAmong(columns: readonly ReportColumn[], ...wanted: (string | undefined)[]): string {
  const shown = columns.filter(({ selected }) => selected).map(({ code }) => code)
  return wanted.find((code) => code !== undefined && shown.includes(code)) ?? shown[0] ?? ''
}

const WIDTH = { usual: 120, widest: 240 }
const DIGIT = 0.6
const ROWS_THAT_COUNT = 200
const DECIMALS_OF_PLAIN_SUMS = 4
/** Days, times and codes in digits. */
const FIGURE = /^[\d .:/-]+$/

/**
 * Returns the width of a column without one in the catalogue, in design units: the usual width, or more if a
 * figure would be cut and misread. `em` is the width of a character, `space` the padding of a cell.
 */
export function fittingWidth(
  { code, decimal, sum }: ReportColumn,
  rows: readonly ReportRow[],
  { em, space }: { em: number; space: number },
): number {
  const isNumber = decimal !== undefined || sum
  function digitsOf({ [code]: value }: ReportRow): number {
    const text = String(isNumber ? toFixedParseNumber(value, decimal ?? DECIMALS_OF_PLAIN_SUMS) : value)
    return isNumber || FIGURE.test(text) ? text.length : 0
  }
  // A sum can have a few digits more than its values.
  const sumDigits = sum ? String(rows.length).length : 0
  const longest = Math.max(0, ...rows.slice(0, ROWS_THAT_COUNT).map(digitsOf)) + sumDigits
  return Math.min(Math.max(longest * DIGIT * em + space, WIDTH.usual), WIDTH.widest)
}

/**
 * Rounds each value like its cell before adding, except in columns that show whole numbers, where many small
 * amounts would add up to 0. Adds whole units of the last decimal to avoid binary rounding errors.
 */
export function sumOfColumn(
  columns: readonly ReportColumn[],
  rows: readonly ReportRow[],
  code: string,
): string {
  const column = columns.find((one) => one.code === code)
  if (column?.decimal === undefined) {
    console.warn(`${column?.name}[${code}]未设置保留位数, 设置为4`)
  }
  const decimals = column?.decimal || DECIMALS_OF_PLAIN_SUMS
  const scale = 10 ** decimals
  const units = rows.reduce(
    (sum, row) => sum + Math.round(toFixedParseNumber(row[code], decimals) * scale),
    0,
  )
  return String(units / scale)
}

/** Returns the rows in which one of the fields contains the text; upper and lower case match. */
export function searchRows(rows: readonly ReportRow[], fields: readonly string[], text: string): ReportRow[] {
  const wanted = text.toLowerCase()
  return rows.filter((row) =>
    fields.some((field) => {
      const value = String(row[field] ?? '')
      return value !== '' && value.toLowerCase().includes(wanted)
    }),
  )
}

export interface Sorting {
  code: string
  mark: 'up' | 'down'
}

const texts = new Intl.Collator('zh')

/** Sorts numbers by value and before text. Equal rows keep their order. */
export function sortRows(rows: readonly ReportRow[], { code, mark }: Sorting): ReportRow[] {
  const direction = mark === 'up' ? 1 : -1
  return rows
    .map((row) => {
      const value = row[code] ?? ''
      return { row, text: String(value), number: Number(value) }
    })
    .sort((a, b) => {
      const [aIsText, bIsText] = [Number.isNaN(a.number), Number.isNaN(b.number)]
      const order =
        aIsText && bIsText
          ? texts.compare(a.text, b.text)
          : aIsText || bIsText
            ? +aIsText - +bIsText
            : a.number - b.number
      return order * direction
    })
    .map(({ row }) => row)
}
