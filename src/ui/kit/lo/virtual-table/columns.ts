import type { InjectionKey, Slot } from 'vue'

export type TableRow = Record<string, unknown>
export type SortMark = 'up' | 'down'
export type Align = 'left' | 'center' | 'right'

export interface ColumnProps {
  /** The field of the row to show, which is also the column's key. */
  prop?: string
  label?: string
  align?: Align | ''
  /** The initial sorting mark. */
  sort?: SortMark
  /** The number of decimals to round to; undefined shows values as they are. */
  decimal?: number
  formatter?: (row: TableRow, column: TableColumn, value: unknown, index: number) => unknown
  visiable?: boolean
  /** In design units. */
  width?: number
}

/** A column as it registers with its table. */
export interface TableColumn extends Omit<ColumnProps, 'sort'> {
  width: number
  sortMark?: SortMark
  /** The width that the user has set by dragging. */
  dragWidth?: number
  setSort: (mark?: SortMark) => void
  getSort: () => SortMark | undefined
  cellSlot: () => Slot | undefined
}

export const columnRegistry: InjectionKey<{
  add: (column: TableColumn) => void
  remove: (column: TableColumn) => void
}> = Symbol('virtual table')

export const columnWidth = ({ dragWidth, width }: TableColumn): number => dragWidth ?? width

/**
 * The width of the upright screen in pixels. Sizes follow it, so that a turned phone shows more of a table, not a
 * larger one.
 */
export function uprightWidth(): number {
  const { width, height } = window.screen
  return Math.min(window.innerWidth, width || Infinity, height || Infinity)
}
