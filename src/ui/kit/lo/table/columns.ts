import { toRaw, type CSSProperties, type InjectionKey } from 'vue'

export type TableRow = Record<string, unknown>

export interface TableColumn {
  prop?: string
  label?: string
  /** A CSS length, or a number of pixels. Columns without a width share the free space. */
  width?: string | number
  align?: 'left' | 'center' | 'right'
  formatter?: (row: TableRow, column: TableColumn, value: unknown, index: number) => unknown
}

/** Registers a column with its table, and returns the function that removes it. */
export const joinTable: InjectionKey<(column: TableColumn) => () => void> = Symbol('table')

export function cellStyle({ width, align }: TableColumn): CSSProperties {
  const size = typeof width === 'number' || /^\d+$/.test(width ?? '') ? `${width}px` : width
  return { flex: size ? `0 0 ${size}` : '1 1 0', textAlign: align }
}

export function cellText(column: TableColumn, row: TableRow, index: number): unknown {
  const value = row[column.prop ?? '']
  // `toRaw` avoids endless rendering: a formatter written in a template is a new function at each render.
  const { formatter } = toRaw(column)
  return formatter ? formatter(row, column, value, index) : value
}
