import { ref, type Ref } from 'vue'
import { asList } from '@/core/pure/records'
import { onReturn } from '@/core/router'

/** Gives the rows from `start` on; fewer than `size` of them are the last ones. Servers may answer no list instead of an empty one. */
export type FetchPage<Row> = (start: number, size: number) => Promise<Row[] | null | undefined>

/**
 * The state of a list that comes in pages, as `qy-order-list-container` and the lookup lists show it.
 * An answer that a newer request has overtaken is dropped, and every request ends its marks, also when
 * it fails. `fetchPage` must not be an async function that awaits `$qyApi`: that never tells a failure.
 */
export function usePagedList<Row>(fetchPage: FetchPage<Row>, size = 50) {
  const data = ref([]) as Ref<Row[]>
  const refreshing = ref(false)
  const loading = ref(false)
  const loadFinished = ref(false)
  const listError = ref(false)
  /** The last search has been answered: only then can a list say that there is nothing. */
  const isKnown = ref(false)
  let latest = 0
  /** Where the next page starts. A page may hold more rows than were asked for, such as one for each unit of its goods. */
  let next = 0
  /** The rows shown belong to an older search, whose pages must not be continued. */
  let outdated = false

  async function request(start: number): Promise<void> {
    const turn = ++latest
    outdated ||= start === 0
    isKnown.value &&= start > 0
    loading.value = true
    listError.value = false
    try {
      const rows = asList(await fetchPage(start, size))
      if (turn !== latest) return
      data.value = start ? [...data.value, ...rows] : rows
      loadFinished.value = rows.length < size
      next = start + size
      outdated = false
      isKnown.value = true
    } catch (failure) {
      if (turn !== latest) return
      listError.value = true
      // The user has seen a refused request; anything else is a fault of the program.
      if (failure instanceof Error) console.error(failure)
    }
    loading.value = false
    refreshing.value = false
  }

  const loadMore = async (again = false) => {
    if (again || !loading.value) await request(outdated ? 0 : next)
  }
  onReturn(() => loading.value && void loadMore(true))

  return {
    data,
    refreshing,
    loading,
    loadFinished,
    listError,
    isKnown,
    /** Starts again from the first page. */
    reload: () => request(0),
    /** Shows rows that were found in another way; no further ones follow. */
    showOnly(rows: Row[]): void {
      latest++
      data.value = rows
      loadFinished.value = isKnown.value = true
      outdated = loading.value = refreshing.value = listError.value = false
    },
    /** Asks for the next page, unless a request is on its way; `again` lets a new one overtake that. */
    loadMore,
  }
}
