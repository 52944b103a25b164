import { toFixedParseNumber, toFixedZPX } from '@/core/pure/numbers'
import { columnWidth, type TableColumn, type TableRow } from './columns'

/** Rounds a number, without trailing zeros. Returns other values unchanged. */
function roundCell(value: unknown, decimals: number): unknown {
  return Number.isNaN(Number(value)) ? value : toFixedZPX(value, decimals, false)
}

export function cellText(column: TableColumn, row: TableRow, index: number): unknown {
  const value = row[column.prop ?? '']
  if (column.formatter) return column.formatter(row, column, value, index)
  return typeof column.decimal === 'number' ? roundCell(value, column.decimal) : value
}

/** The padding of a cell and the largest font size that users can choose, in design units. */
const PADDING = 24
const LETTER = 19.2

/** Estimates whether a text may be wider than its column, from the widths of Chinese and of other characters. */
export function mayOverflow(column: TableColumn, text: string): boolean {
  const room = (columnWidth(column) - PADDING) / LETTER
  let width = 0
  for (let place = 0; place < text.length && width <= room; place++) {
    width += text.charCodeAt(place) > 0xff ? 1 : 0.62
  }
  return width > room
}

export function sumOf(rows: readonly TableRow[], key: string): number {
  return rows.reduce((sum, row) => toFixedParseNumber(sum + (Number(row[key]) || 0), 4), 0)
}

/** Returns the length of a scroll bar in pixels: 0 if everything is in view, otherwise at least 10, to stay visible. */
export function barLength(view: number, content: number): number {
  return content <= view ? 0 : Math.max((view / content) * view, 10)
}
