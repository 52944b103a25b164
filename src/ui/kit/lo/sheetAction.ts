/** An entry of an action sheet. Screens may extend it with fields of their own. */
export interface SheetAction {
  name?: string
  id?: unknown
  subname?: string
  disabled?: boolean
  loading?: boolean
}
