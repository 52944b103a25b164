import { reactive } from 'vue'
import { usePagedList } from '@/ui/kit/list'

type Id = string | number

/** A big class with its small ones, by which the goods are filtered. */
export interface GoodsClass {
  id: Id
  name: string
  smallType: { id: Id; name: string }[]
}

export interface ClassQuery {
  /** Empty for all classes. */
  classId: Id
  isBigClass: boolean
  keyword: string
  start: number
  size: number
  /** Whether the request shows a loading mark. Pages that load while the user is typing must not cover the keypad. */
  loading: boolean
}

export interface ClassedList<Row> {
  classes: GoodsClass[]
  classId: Id
  /** The text in the search field. */
  field: string
  /** The text of the last search. Further pages use it, whatever the user types meanwhile. */
  keyword: string
  data: Row[]
  /** Counts the answered searches. */
  searches: number
  loading: boolean
  loadFinished: boolean
  listError: boolean
  loadMore(again?: boolean): Promise<void>
  /**
   * Waits for the next page if it is loading, or asks again if it has failed, and shows a loading mark. For a user who
   * leaves the last row: his next keys are meant for the row after it.
   */
  awaitMore(): Promise<void>
  showOnly(rows: Row[]): void
  type(text: string): void
  open(): Promise<void>
  search(): Promise<void>
  chooseClass(id: Id): Promise<void>
}

interface ClassedListOptions<Row> {
  findClasses: () => Promise<GoodsClass[] | null | undefined>
  findRows: (query: ClassQuery) => Promise<Row[]>
  /** Turns a row of the server into the one that is shown. */
  rowFor?: (row: Row) => Row
  /** The server sends all rows in one answer. */
  unpaged?: boolean
  /** Runs before a new search. When it fails, the present rows stay. */
  before?: () => Promise<void>
}

const PAGE = 10

/** The state of a list with classes and a search field, for `ClassedRows`. */
export function useClassedList<Row extends object>({
  findClasses,
  findRows,
  rowFor,
  unpaged,
  before,
}: ClassedListOptions<Row>): ClassedList<Row> {
  /** Whether the user has reached the end of the rows before the next page has arrived. */
  let isAwaited = false

  const query = (start: number): ClassQuery => ({
    classId: list.classId,
    isBigClass: list.classes.some(({ id }) => id === list.classId),
    keyword: list.keyword,
    start,
    size: PAGE,
    loading: start === 0 || isAwaited,
  })
  const size = unpaged ? Infinity : PAGE
  const page = usePagedList<Row>((start) => findRows(query(start)), size, rowFor)

  async function find(classId: Id, text: () => string): Promise<void> {
    await before?.()
    list.classId = classId
    list.field = list.keyword = text()
    await page.reload()
  }

  const list = reactive<object>({
    ...page,
    classes: [],
    classId: '',
    field: '',
    keyword: '',
    async awaitMore() {
      // The old rows that stay after a failed search have no next page.
      const hasFailed = list.listError && page.isKnown.value
      if (!list.loading && !hasFailed) return
      isAwaited = true
      await list.loadMore(true).finally(() => (isAwaited = false))
    },
    type: (text: string) => void (list.field = text),
    search: () => find(list.classId, () => list.field),
    chooseClass: (id: Id) => find(id, () => ''),
    async open() {
      const [classes] = await Promise.all([findClasses(), page.reload()])
      list.classes = classes ?? []
    },
  }) as ClassedList<Row>
  return list
}
