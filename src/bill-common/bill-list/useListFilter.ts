import { reactive, ref } from 'vue'
import { sameRecord } from '@/core/pure/records'
import { openPopup } from '@/ui/popups/popups'
import FilterPage from './FilterPage.vue'
import { followStart } from './followStart'
import type { BillListDefinition, ListFilter } from './useBillList'

/** The filter of a list: what its page shows, and what was confirmed of that. */
export function useListFilter<Form extends object>({
  filter,
  unfiltered,
  presetFilters,
}: Pick<BillListDefinition<never, Form>, 'filter' | 'unfiltered' | 'presetFilters'>) {
  /** What the page begins with. */
  let start = filter.reset({})
  /** What the page showed last. */
  let form: Partial<Form> = {}
  let confirmed: Partial<Form> | undefined
  /** The bills that the page has found are read again. */
  let isAgain = false
  /** Bills are left out that the list shows without a filter. */
  const isOn = ref(false)

  /** A list that is open over midnight goes on to today. */
  function followDay(): void {
    const now = filter.reset({})
    form = followStart(form, start, now)
    confirmed &&= followStart(confirmed, start, now)
    start = now
  }

  return {
    isOn,

    confirm: (values: Partial<Form>) => void (confirmed = values),
    clear: () => void (confirmed = undefined),

    async preset(): Promise<void> {
      const values = await presetFilters?.()
      if (values) confirmed = { ...confirmed, ...values }
    },

    /** What the request for the first bills holds. */
    fields(): object {
      followDay()
      isOn.value = false
      if (!confirmed) return unfiltered()
      const [usual, fields] = [filter.body(start), filter.body(confirmed, isAgain)]
      isOn.value = !sameRecord(usual, { ...usual, ...fields })
      isAgain = true
      return fields
    },

    /** Ends when the user has confirmed the page. */
    async open(): Promise<void> {
      followDay()
      const reset = () => ({ ...form, ...filter.reset(form) })
      if (!confirmed) form = reset()
      else if (filter.afterBack === 'confirmed') form = { ...start, ...confirmed }
      const shown = reactive<object>({ ...form, ...filter.opensWith?.() })
      const leaves = openPopup(FilterPage, { form: shown, filter: filter as object as ListFilter<object> })
      await leaves.catch((declined: unknown) => {
        form = filter.afterBack === 'empty' ? reset() : shown
        throw declined
      })
      confirmed = { ...(form = shown) }
      isAgain = false
    },
  }
}
