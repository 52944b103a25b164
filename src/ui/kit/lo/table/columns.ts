import { toRaw, type CSSProperties, type InjectionKey } from 'vue'

export type TableRow = Record<string, unknown>

export interface TableColumn {
  prop?: string
  label?: string
  /** A size, or pixels; without it the column shares the free width. */
  width?: string | number
  align?: 'left' | 'center' | 'right'
  formatter?: (row: TableRow, column: TableColumn, value: unknown, index: number) => unknown
}

/** Lets a column join its table; gives the function with which it leaves. */
export const joinTable: InjectionKey<(column: TableColumn) => () => void> = Symbol('table')

export function cellStyle({ width, align }: TableColumn): CSSProperties {
  const size = typeof width === 'number' || /^\d+$/.test(width ?? '') ? `${width}px` : width
  return { flex: size ? `0 0 ${size}` : '1 1 0', textAlign: align }
}

export function cellText(column: TableColumn, row: TableRow, index: number): unknown {
  const value = row[column.prop ?? '']
  // Raw: a formatter written in the template is a new one with each drawing, and would cause the next.
  const { formatter } = toRaw(column)
  return formatter ? formatter(row, column, value, index) : value
}
