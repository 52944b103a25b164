import { toFixedParseNumber, toFixedZPX } from '@/core/pure/numbers'
import { columnWidth, type TableColumn, type TableRow } from './columns'

/** Rounded without filling zeros; what is no number stays as it is. */
function roundCell(value: unknown, decimals: number): unknown {
  return Number.isNaN(Number(value)) ? value : toFixedZPX(value, decimals, false)
}

export function cellText(column: TableColumn, row: TableRow, index: number): unknown {
  const value = row[column.prop ?? '']
  if (column.formatter) return column.formatter(row, column, value, index)
  return typeof column.decimal === 'number' ? roundCell(value, column.decimal) : value
}

/** In design units: the padding of a cell, and the size of its letters, the largest that users can choose. */
const PADDING = 24
const LETTER = 16

/** Whether a text could be wider than its column, by the widths of Chinese letters and of all others. */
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

/** Length of a scroll bar: none when everything is in view, else at least what can still be seen. */
export function barLength(view: number, content: number): number {
  return content <= view ? 0 : Math.max((view / content) * view, 10)
}

/**
 * Lets `run` pass once in `interval` milliseconds. The last call of a burst is never lost: it runs as
 * soon as the interval is over.
 */
export function thinOut(run: () => void, interval: number) {
  let last = -Infinity
  let timer: ReturnType<typeof setTimeout> | undefined
  const handle = () => {
    timer = undefined
    last = performance.now()
    run()
  }
  return {
    call(): void {
      if (timer !== undefined) return
      const wait = last + interval - performance.now()
      if (wait <= 0) handle()
      else timer = setTimeout(handle, wait)
    },
    stop: () => clearTimeout(timer),
  }
}
