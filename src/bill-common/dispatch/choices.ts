import type { ListFilter } from '../bill-list/useBillList'
import { sentValue, type J4Form } from '../j4/j4List'
import type { ShowRow } from '@/ui/rows/rows'

/** Returns the choices as requests send them: ids, or null without a choice. */
export const sentChoices = (form: J4Form): Record<string, unknown> =>
  Object.fromEntries(Object.entries(form).map(([field, value]) => [field, sentValue(value)]))

/** A filter page whose fields are named as in the request. */
export const choiceFilter = (rows: readonly ShowRow<J4Form>[]): ListFilter<J4Form> => ({
  rows,
  reset: () => Object.fromEntries(rows.map(({ field = '' }) => [field, undefined])),
  body: sentChoices,
})
