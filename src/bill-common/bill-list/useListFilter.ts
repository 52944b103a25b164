import { reactive, ref } from 'vue'
import { sameRecord } from '@/core/pure/records'
import { openPopup } from '@/ui/popups/popups'
import FilterPage from './FilterPage.vue'
import { followStart } from './followStart'
import type { BillListDefinition, ListFilter } from './useBillList'

/** The filter of a list: the values on its page, and the confirmed ones. */
export function useListFilter<Form extends object>({
  filter,
  unfiltered,
  presetFilters,
}: Pick<BillListDefinition<never, Form>, 'filter' | 'unfiltered' | 'presetFilters'>) {
  /** The default values of the page. */
  let start = filter.reset({})
  /** The last values on the page. */
  let form: Partial<Form> = {}
  let confirmed: Partial<Form> | undefined
  /** Whether the next request reads the bills of the last search again. */
  let isAgain = false
  /** Whether the filter hides bills that the list shows without it. */
  const isOn = ref(false)

  /** Moves default dates on to today if the list is open over midnight. */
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

    /** Returns the fields of the request for the first bills. */
    fields(): object {
      followDay()
      isOn.value = false
      if (!confirmed) return unfiltered()
      const [usual, fields] = [filter.body(start), filter.body(confirmed, isAgain)]
      isOn.value = !sameRecord(usual, { ...usual, ...fields })
      isAgain = true
      return fields
    },

    /** Opens the page, and resolves when the user has confirmed it. */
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
