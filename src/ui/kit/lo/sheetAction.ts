/** A line of an action sheet, with whatever the screen keeps in it. */
export interface SheetAction {
  name?: string
  id?: unknown
  subname?: string
  disabled?: boolean
  loading?: boolean
}
