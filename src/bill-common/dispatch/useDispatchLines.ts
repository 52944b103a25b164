import { computed, reactive, ref } from 'vue'
import { isWayOut, useLeaveGuard } from '@/core/router'
import type { RequestFlags } from '@/server'
import { usePagedList } from '@/ui/kit/list'
import { Stopped, runAction, showConfirm } from '@/ui/messages'
import FilterPage from '../bill-list/FilterPage.vue'
import type { J4Form } from '../j4/j4List'
import { useTicks } from '../line-list/useTicks'
import { giveKeys } from '../lines'
import { closeQuestion, openPopup } from '@/ui/popups/popups'
import type { ShowRow } from '@/ui/rows/rows'
import { GLANCE, readInTime } from '../readInTime'
import { tellMoved } from '../tellMoved'
import { choiceFilter } from './choices'
import type { DispatchLine, GoodsSupplier, SecondAmount } from './dispatchLine'
import { lineChanges } from './lineChanges'

/** What the lines were asked for with. */
export interface Narrowing {
  keyword: string | null
  /** What was confirmed on the filter page, if the lines go by it. */
  filter?: Record<string, unknown>
}

export interface DispatchLines<Line extends DispatchLine> {
  /** The route of the list that leads here. */
  list: string
  second: SecondAmount<Line>
  /** The fields of figures that come with too many decimals. */
  figures: readonly (keyof Line & string)[]
  filterRows: readonly ShowRow<J4Form>[]
  /** A confirmed filter goes without the text of the search. */
  filterDropsKeyword?: boolean
  /** Gives all lines at once. */
  find: (narrowing: Narrowing, flags?: RequestFlags) => Promise<Line[]>
  /** Tells users which line is meant. */
  nameOf: (line: Line) => string | undefined
}

/**
 * The lines of many bills that wait to be dispatched, for `DispatchLinesPage`. They are changed, but never added
 * or removed. What isn't saved yet outlasts searches and filters, also while its line doesn't show.
 */
export function useDispatchLines<Line extends DispatchLine>(definition: DispatchLines<Line>) {
  const { find, filterDropsKeyword } = definition
  /** Null until something is typed. */
  const keyword = ref<string | null>(null)
  const narrowing = ref<Narrowing>({ keyword: null })
  const changes = lineChanges(definition.second, definition.figures)
  const { unsaved, follow } = changes
  /** When all lines were read. */
  let readAt = 0

  const isFiltered = ({ filter = {} }: Narrowing) => Object.values(filter).some((value) => value !== null)
  const isNarrowed = (by: Narrowing) => Boolean(by.keyword) || isFiltered(by)

  async function read(from: Narrowing, flags?: RequestFlags): Promise<Line[]> {
    const found = await find(from, flags)
    found.forEach(changes.settle)
    if (!isNarrowed(from)) readAt = Date.now()
    return found
  }

  /** The lines as they have arrived, with what the user has changed in them. */
  function takeIn(found: readonly Line[], from: Narrowing): Line[] {
    narrowing.value = from
    return giveKeys(found.map((line) => follow(unsaved.get(line.id) ?? line, line)))
  }

  /** Names lines that the user has changed, and that somebody else has dispatched meanwhile. */
  async function tellGone(found: readonly Line[]): Promise<void> {
    const gone = changes.takeGone(found)
    if (!gone.length) return
    await tellMoved({ lost: gone.map((line) => definition.nameOf(line) ?? '品项') })
    throw new Stopped()
  }

  let asked: Narrowing = narrowing.value
  const page = usePagedList<Line>(async () => {
    const from = asked
    const found = await read(from)
    const taken = takeIn(found, from)
    for (const line of taken) line.checked = false
    if (!isNarrowed(from)) void runAction(() => tellGone(found))
    return taken
  })
  const lines = page.data
  const { allTicked, tickAll, tickedLines } = useTicks(lines, lines)

  function load(filter?: Record<string, unknown>): Promise<void> {
    asked = { keyword: filter && filterDropsKeyword ? null : keyword.value, filter }
    return page.reload()
  }

  const filter = choiceFilter(definition.filterRows)
  const form = reactive<J4Form>({})
  let isConfirmed = false

  useLeaveGuard((to) => {
    if (to.name !== definition.list && !(isWayOut(to) && unsaved.size)) return true
    return showConfirm({ message: closeQuestion }).then(
      () => true,
      () => false,
    )
  })

  void runAction(load)

  return reactive({
    lines,
    keyword,
    narrowing,
    isNarrowed: computed(() => isNarrowed(narrowing.value)),
    isFiltered: computed(() => isFiltered(narrowing.value)),
    failed: page.listError,
    allTicked,
    tickAll,
    ticked: () => tickedLines() as Line[],
    /** Changed lines, whether or not they show. */
    unsaved: () => [...unsaved.values()],
    /** Lines that show more than the server holds, although the user has changed nothing in them. */
    completed: () => lines.value.filter(changes.isCompleted),
    /** Takes note of a changed line. */
    keep: changes.keep,
    load: () => load(),

    /**
     * Before lines are saved: what others have changed in them stays, and lines that don't wait any more are named. A
     * save that could arrive is not held up by a reading that can't.
     */
    async catchUp(): Promise<void> {
      if (Date.now() - readAt < GLANCE) return
      // Where that fails, the next save doesn't wait for it, either.
      readAt = Date.now()
      const found = await readInTime((flags) => read({ keyword: null }, flags))
      if (!found) return
      const theirs = new Map(found.map((line) => [line.id, line]))
      for (const held of new Set([...lines.value, ...unsaved.values()])) {
        const line = theirs.get(held.id)
        if (line) follow(held, line)
      }
      page.showOnly(lines.value.filter(({ id }) => theirs.has(id)))
      await tellGone(found)
      const contested = changes.takeContested()
      if (!contested.length) return
      await tellMoved({ contested })
      throw new Stopped()
    },

    /**
     * Before lines are dispatched or given up for good: whoever decides has seen what they say. Where others have
     * changed that, the action ends with the sight of it. So it does with `isAll` where there are more lines by now.
     */
    async lookAgain(chosen: readonly Line[], isAll = false): Promise<void> {
      const from = narrowing.value
      const found = await read(from, { reads: false })
      const theirs = new Map(found.map((line) => [line.id, line]))
      const isSeen = (held: Line) => changes.isSeen(held, theirs.get(held.id))
      if (chosen.every(isSeen) && (!isAll || found.length === chosen.length)) return
      const ticked = new Set(chosen.map(({ id }) => id))
      const taken = takeIn(found, from)
      for (const line of taken) line.checked = ticked.has(line.id)
      page.showOnly(taken)
      await tellMoved()
      throw new Stopped()
    },

    /** The server has what was changed in these lines. */
    markSaved(saved: readonly Line[]): void {
      saved.forEach(changes.noteStored)
      for (const { id } of saved) unsaved.delete(id)
    },

    /** These lines were stored on the way to something else: to the user they still wait to be saved. */
    noteStored: (sent: readonly Line[]) => sent.forEach(changes.noteStored),

    /** These lines have been dealt with: they must not stay in sight, whatever comes of the reading. */
    readWithout(done: readonly Line[]): Promise<void> {
      for (const { id } of done) unsaved.delete(id)
      page.showOnly([])
      return load()
    },

    async openFilter(): Promise<void> {
      if (!isConfirmed) Object.assign(form, filter.reset(form))
      await openPopup(FilterPage, { form, filter: filter as object as never })
      isConfirmed = true
      await load(filter.body(form) as Record<string, unknown>)
    },

    /** The price is that of one kind of goods: other lines keep their own. */
    setSupplier(chosen: readonly Line[], { id, name, priceWithTax }: GoodsSupplier): void {
      const [first] = chosen
      const isSame = ({ goodsDTO, unitDTO }: Line) =>
        goodsDTO?.id === first?.goodsDTO?.id && unitDTO?.id === first?.unitDTO?.id
      const price = priceWithTax != null && chosen.every(isSame) ? { priceWithTax } : {}
      for (const line of chosen) {
        Object.assign(line, { supplierDTO: { id, name }, ...price })
        changes.keep(line)
      }
    },
  })
}

/** Lines as they are sent: whole, without the key that only the screen knows. */
export const sentWhole = <Line extends DispatchLine>(lines: readonly Line[]): Omit<Line, 'uuid'>[] =>
  lines.map(({ uuid: _, ...line }) => line)
