import { Declined } from '@/ui/messages'
import { usePagedLookup } from '../lookup/usePagedLookup'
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

/** Lets the user pick an entry of a server's list. It opens when the list is there; a failure declines. */
export async function lookUp<Entry extends Choice>(lookup: Lookup<Entry>): Promise<Entry> {
  const { title, find, paged, searchable } = lookup
  const list = usePagedLookup<Entry>((keyword, start, size) => find(keyword, { start, size }))
  await list.search(null)
  if (list.listError.value) throw new Declined()
  return openPopup(LookupPage, { title, paged, searchable, list }) as Promise<Choice> as Promise<Entry>
}
