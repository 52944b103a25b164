import type { InjectionKey, Slot } from 'vue'

export type TableRow = Record<string, unknown>
export type SortMark = 'up' | 'down'
export type Align = 'left' | 'center' | 'right'

export interface ColumnProps {
  /** The row's field, and the column's key. */
  prop?: string
  label?: string
  align?: Align | ''
  /** The first sorting mark. */
  sort?: SortMark
  /** Shows the values rounded to this many decimals. */
  decimal?: number
  formatter?: (row: TableRow, column: TableColumn, value: unknown, index: number) => unknown
  visiable?: boolean
  /** Design units, as all widths. */
  width?: number
}

/** A column as its table knows it. */
export interface TableColumn extends Omit<ColumnProps, 'sort'> {
  width: number
  sortMark?: SortMark
  /** The width that the user has dragged it to. */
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
