import { usePagedList } from '@/ui/kit/list'
import { answerOf } from '../answerOf'

/**
 * Gives `size` entries from `start` on, for a typed text; null on opening. Not an async function: one
 * that awaits `$qyApi` never tells a failure.
 */
export type FindEntries<Entry> = (keyword: string | null, start: number, size: number) => PromiseLike<Entry[]>

/** A server's list to look something up in. Further pages belong to the text that was searched last. */
export function usePagedLookup<Entry>(find: FindEntries<Entry>, size?: number) {
  let keyword: string | null = null
  const list = usePagedList((start, count) => answerOf(find(keyword, start, count)), size)

  return {
    ...list,
    search(text: string | null): Promise<void> {
      keyword = text
      return list.reload()
    },
  }
}
