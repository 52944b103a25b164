import { ref, type Ref } from 'vue'
import { asList } from '@/core/pure/records'
import { onReturn } from '@/core/router'
import { runAction, SignedOut, endFailed } from '@/ui/messages'

/** Gives the rows from `start` on; fewer than `size` of them are the last ones. Servers may answer no list instead of an empty one. */
export type FetchPage<Row> = (start: number, size: number) => Promise<Row[] | null | undefined>

/** The pages of a search that have arrived. */
interface Pages<Row> {
  rows: Row[]
  /** The rows as the server sent them: on the screen they change. */
  contents: ReadonlySet<string>
  /** Where the next page starts. A page may hold more rows than were asked for, such as one for each unit of its goods. */
  next: number
  isLast: boolean
}
const noPages = { rows: [], contents: new Set<string>(), next: 0, isLast: false }

/** All of a row but the key that the client gives it. */
const contentOf = (row: unknown): string =>
  JSON.stringify(row, (name, value: unknown) => (name === 'uuid' ? undefined : value))

/**
 * The state of a list that comes in pages, as `qy-order-list-container` and the lookup lists show it.
 * An answer that a newer request has overtaken is dropped, and every request ends its marks, also when
 * it fails.
 * `rowFor` makes the row that is shown out of the server's.
 */
export function usePagedList<Row>(fetchPage: FetchPage<Row>, size = 50, rowFor = (row: Row): Row => row) {
  const data = ref([]) as Ref<Row[]>
  const refreshing = ref(false)
  const loading = ref(false)
  const loadFinished = ref(false)
  const listError = ref(false)
  /** The last search has been answered: only then can a list say that there is nothing. */
  const isKnown = ref(false)
  /** Counts the searches that have been answered: their rows are shown from the top. */
  const searches = ref(0)
  let latest = 0
  let held: Pages<Row> = noPages
  /** The rows shown belong to an older search, whose pages must not be continued. */
  let outdated = false

  function addPage(pages: Pages<Row>, answer: Row[] | null | undefined): Pages<Row> {
    const { rows, contents, next, isLast } = pages
    if (isLast) return pages
    const page = asList(answer)
    const arrived = page.map(contentOf)
    // Some servers repeat the last page when they are asked for the one behind it.
    const isRepeated = next > 0 && arrived.every((content) => contents.has(content))
    return {
      rows: isRepeated ? rows : [...rows, ...page.map(rowFor)],
      contents: new Set([...contents, ...arrived]),
      next: next + size,
      isLast: isRepeated || page.length < size,
    }
  }

  /** Adds the next page, and with it further ones up to `end`. */
  async function request(known: Pages<Row>, end = 0): Promise<void> {
    const turn = ++latest
    const isAnew = known.next === 0
    outdated ||= isAnew
    isKnown.value &&= !isAnew
    loading.value = true
    listError.value = false
    try {
      const answers = [fetchPage(known.next, size)]
      for (let start = known.next + size; start < end; start += size) answers.push(fetchPage(start, size))
      const pages = await Promise.all(answers)
      if (turn !== latest) return
      held = pages.reduce(addPage, known)
      data.value = held.rows
      loadFinished.value = held.isLast
      outdated = false
      isKnown.value = true
      if (isAnew && !end) searches.value++
    } catch (failure) {
      // The rows are asked for again when their user is back.
      if (failure instanceof SignedOut) throw failure
      if (turn !== latest) return
      listError.value = true
      // The list itself tells the user of a failed request.
      if (failure instanceof Error) endFailed(failure)
    }
    loading.value = false
    refreshing.value = false
  }

  const loadMore = async (again = false) => {
    if (again || !loading.value) await request(outdated ? noPages : { ...held, rows: data.value })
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
    /** Reads again all that the user has come to. It stays where it is on the screen. */
    readAgain: () => request(noPages, held.next),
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
