import { endWithoutResult } from '@/core/pure/never'
import { usePagedList } from '@/ui/kit/list'
import { answerOf } from '../answerOf'
import type { Choice } from './choices'
import LookupPage from './LookupPage.vue'
import { openPopup } from './popups'

export interface LookupPaging {
  start: number
  size: number
}

export interface Lookup<Entry extends Choice> {
  title: string
  /**
   * Gives the entries for a typed text, null on opening. Not an async function: one that awaits
   * `$qyApi` never tells a failure.
   */
  find: (keyword: string | null, paging: LookupPaging) => PromiseLike<Entry[]>
  /** More entries come when the end is reached; otherwise one answer holds them all. */
  paged?: boolean
  searchable?: boolean
}

/** The data of a lookup: searching starts again, and an answer that comes too late is dropped. */
export function useLookup<Entry extends Choice>({ find, paged = false }: Lookup<Entry>) {
  let keyword: string | null = null
  const list = usePagedList((start, size) => answerOf(find(keyword, { start, size })))

  return {
    paged,
    data: list.data,
    loading: list.loading,
    loadFinished: list.loadFinished,
    failed: list.listError,
    loadMore: list.loadMore,
    search(text: string | null): Promise<void> {
      keyword = text
      return list.reload()
    },
  }
}

/** Lets the user pick an entry of a server's list. It opens when the list is there. */
export async function lookUp<Entry extends Choice>(lookup: Lookup<Entry>): Promise<Entry> {
  const list = useLookup(lookup)
  await list.search(null)
  if (list.failed.value) return endWithoutResult()
  const { title, searchable } = lookup
  return openPopup(LookupPage, { title, searchable, list }) as Promise<Choice> as Promise<Entry>
}
