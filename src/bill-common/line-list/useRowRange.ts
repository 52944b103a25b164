import { computed, nextTick, onBeforeUnmount, onMounted, ref, watch } from 'vue'
import { scrollContainer } from '@/core/pure/scrolling'
import { throttle } from '@/core/pure/timing'

const MOST = 20
const STEP = 10
/** Scroll events that come sooner after one that was looked at, in milliseconds, are left out. */
const PAUSE = 10

export interface RangedRows {
  /** How many lines there are, hidden ones included. When some come or go, the range moves on. */
  total: number
  /** By what the rows are narrowed. Other rows are shown from the first one on. */
  filter?: string
}

const topOf = (row: Element) => row.getBoundingClientRect().top

/**
 * Draws at most twenty rows, and others in the place of the first or last ten as the user scrolls to the end of
 * them. `list` is the element whose first children are the drawn rows.
 */
export function useRowRange<Row>(
  rows: () => readonly Row[],
  given: () => RangedRows,
  list: () => Element | undefined,
) {
  const wanted = ref(0)
  const end = computed(() => Math.min(wanted.value, rows().length))
  const start = computed(() => Math.max(0, end.value - MOST))
  const pass = throttle()
  /** Where the user has scrolled to. Moving the range scrolls too, and leads no further by itself. */
  let position = 0

  watch(
    [() => given().total, () => given().filter],
    ([, filter], [, filterBefore]) => {
      wanted.value = Math.min(rows().length, MOST + (filter === filterBefore ? wanted.value : 0))
    },
    { immediate: true },
  )

  /** The row stays where it is on the screen. */
  async function move(view: Element, row: Element, to: number): Promise<void> {
    const before = topOf(row)
    wanted.value = to
    await nextTick()
    view.scrollTop += topOf(row) - before
    position = view.scrollTop
  }

  const next = () => Math.min(end.value + STEP, rows().length)

  /** A row that is typed in stays drawn: without its field, nobody would judge what was typed. */
  function drops(element: Element, to: number): boolean {
    const typed = [...element.children].findIndex((row) => row.contains(document.activeElement))
    const place = start.value + typed
    return typed >= 0 && (place < to - MOST || place >= to)
  }

  function follow(): void {
    const element = list()
    const view = element && scrollContainer(element)
    if (!view || rows().length <= MOST) return
    const goesUp = view.scrollTop < position
    position = view.scrollTop
    const { top, bottom } = view.getBoundingClientRect()
    const nearStart = element.children[2]
    const nearEnd = element.children[end.value - start.value - 2]
    const [row, to] = goesUp ? [nearStart, end.value - STEP] : [nearEnd, next()]
    const isReached = row && (goesUp ? top <= topOf(row) : bottom >= topOf(row))
    const isMore = goesUp ? end.value > MOST : end.value < rows().length
    if (isReached && isMore && !drops(element, to)) void move(view, row, to)
  }

  /** The user must be able to scroll on to the rows that aren't drawn, above and below. */
  function makeRoom(): void {
    const element = list()
    const last = element?.children[end.value - start.value - 1]
    const view = element && scrollContainer(element)
    if (!view || !last) return
    if (start.value > 0 && view.scrollTop === 0) position = view.scrollTop = 1
    if (end.value === rows().length) return
    if (last.getBoundingClientRect().bottom < view.getBoundingClientRect().bottom) wanted.value = next()
  }

  const drawn = computed(() => rows().slice(start.value, end.value))
  watch(drawn, makeRoom, { flush: 'post' })

  const scrolled = ({ target }: Event) => {
    if (target instanceof Node && target.contains(list() ?? null)) void pass(PAUSE).then(follow)
  }
  /** The row that was typed in no longer holds the others back. */
  const left = () => void pass(PAUSE).then(follow)
  onMounted(() => {
    document.addEventListener('scroll', scrolled, true)
    document.addEventListener('focusout', left, true)
  })
  onBeforeUnmount(() => {
    document.removeEventListener('scroll', scrolled, true)
    document.removeEventListener('focusout', left, true)
  })

  return { drawn, goesOn: computed(() => end.value < rows().length) }
}
