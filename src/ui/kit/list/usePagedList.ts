import { ref, type Ref } from 'vue'
import { asList } from '@/core/pure/records'
import { onReturn } from '@/core/router'
import { runAction, SignedOut, endFailed } from '@/ui/messages'

/** Fetches the rows from `start` on. Fewer than `size` mean the last page; some servers send null for an empty one. */
export type FetchPage<Row> = (start: number, size: number) => Promise<Row[] | null | undefined>

/** The pages of a search that have been loaded. */
interface Pages<Row> {
  rows: Row[]
  /** The rows as the server sent them, in JSON, to recognise repeated ones: the user may have edited `rows`. */
  contents: ReadonlySet<string>
  /** The `start` of the next page. It can be less than the number of rows: some servers send one for each unit of the goods. */
  next: number
  isLast: boolean
}
const noPages = { rows: [], contents: new Set<string>(), next: 0, isLast: false }

/** Returns a row as JSON, without the `uuid` that the client adds. */
const contentOf = (row: unknown): string =>
  JSON.stringify(row, (name, value: unknown) => (name === 'uuid' ? undefined : value))

/**
 * The state of a list that loads page by page, for `qy-order-list-container` and the lookup lists. Drops
 * the response to a request that a newer one has replaced.
 * `rowFor` turns a row from the server into the row to show.
 */
export function usePagedList<Row>(fetchPage: FetchPage<Row>, size = 50, rowFor = (row: Row): Row => row) {
  const data = ref([]) as Ref<Row[]>
  const refreshing = ref(false)
  const loading = ref(false)
  const loadFinished = ref(false)
  const listError = ref(false)
  /** Whether the last search has been answered. Until then, a list must not say that it is empty. */
  const isKnown = ref(false)
  /** Counts the answered searches: at each change, the screen scrolls to the top. */
  const searches = ref(0)
  let latest = 0
  let loaded: Pages<Row> = noPages
  /**
   * The `end` of the last reading from the start, until one succeeds. The next try reads as far: no page may be added
   * to the old rows.
   */
  let restartTo: number | undefined

  function addPage(pages: Pages<Row>, answer: Row[] | null | undefined): Pages<Row> {
    const { rows, contents, next, isLast } = pages
    if (isLast) return pages
    const page = asList(answer)
    const arrived = page.map(contentOf)
    // Some servers repeat the last page when asked for the page after it.
    const isRepeated = next > 0 && arrived.every((content) => contents.has(content))
    return {
      rows: isRepeated ? rows : [...rows, ...page.map(rowFor)],
      contents: new Set([...contents, ...arrived]),
      next: next + size,
      isLast: isRepeated || page.length < size,
    }
  }

  /** Fetches the page after `known`, and all further pages that start before `end`. */
  async function request(known: Pages<Row>, end = 0): Promise<void> {
    const turn = ++latest
    const isReload = known.next === 0
    if (isReload) restartTo = end
    isKnown.value &&= !isReload
    loading.value = true
    listError.value = false
    try {
      const answers = [fetchPage(known.next, size)]
      for (let start = known.next + size; start < end; start += size) answers.push(fetchPage(start, size))
      const pages = await Promise.all(answers)
      if (turn !== latest) return
      loaded = pages.reduce(addPage, known)
      data.value = loaded.rows
      loadFinished.value = loaded.isLast
      restartTo = undefined
      isKnown.value = true
      if (isReload && !end) searches.value++
    } catch (failure) {
      // `loading` stays true, so that `onReturn` below repeats the request after the next sign-in.
      if (failure instanceof SignedOut) throw failure
      if (turn !== latest) return
      listError.value = true
      // The list itself shows that a request has failed; only a fault of the program is logged.
      if (failure instanceof Error) endFailed(failure)
    }
    loading.value = false
    refreshing.value = false
  }

  const loadMore = async (again = false) => {
    if (!again && loading.value) return
    await (restartTo === undefined ? request({ ...loaded, rows: data.value }) : request(noPages, restartTo))
  }
  onReturn(() => loading.value && void runAction(() => loadMore(true)))

  return {
    data,
    refreshing,
    loading,
    loadFinished,
    listError,
    isKnown,
    searches,
    /** Starts again from the first page. */
    reload: () => request(noPages),
    /** Fetches all loaded pages again, and keeps the scroll position. */
    readAgain: () => request(noPages, loaded.next),
    /** Shows rows from another source, as a complete list. */
    showOnly(rows: Row[]): void {
      latest++
      data.value = rows
      loadFinished.value = isKnown.value = true
      restartTo = undefined
      loading.value = refreshing.value = listError.value = false
    },
    /** Fetches the next page, unless a request is running; with `again`, a new request replaces the running one. */
    loadMore,
  }
}
