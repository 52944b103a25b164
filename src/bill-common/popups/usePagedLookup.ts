import { usePagedList } from '@/ui/kit/list'
import { answerOf } from '../answerOf'
import type { Choice } from './choices'

export interface LookupPaging {
  start: number
  size: number
}

/**
 * Gives the entries for a typed text, null on opening. Not an async function: one that awaits `$qyApi`
 * never tells a failure.
 */
export type FindEntries<Entry> = (keyword: string | null, paging: LookupPaging) => PromiseLike<Entry[]>

/** A server's list to look something up in. Further pages belong to the text that was searched last. */
export function usePagedLookup<Entry>(find: FindEntries<Entry>) {
  let keyword: string | null = null
  const list = usePagedList((start, size) => answerOf(find(keyword, { start, size })))

  return {
    ...list,
    search(text: string | null): Promise<void> {
      keyword = text
      return list.reload()
    },
  }
}

/** What the page of a lookup shows. */
export interface LookupView {
  title: string
  list: ReturnType<typeof usePagedLookup<Choice>>
  /** All entries are known: there is nothing to search. */
  isShort?: boolean
  /** More entries come when the end is reached; otherwise one answer holds them all. */
  paged?: boolean
  /** Entries that it refuses are left out. */
  offers?(entry: Choice): boolean
}
