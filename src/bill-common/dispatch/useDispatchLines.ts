import { computed, reactive, ref } from 'vue'
import { isSame } from '@/core/pure/records'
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
import { tellMoved } from '../tellMoved'
import { choiceFilter } from './choices'
import type { DispatchLine, GoodsSupplier, SecondAmount } from './dispatchLine'
import { lineChanges } from './lineChanges'

/** The search text and filter by which lines are requested. */
export interface Narrowing {
  keyword: string | null
  /** The confirmed filter, if there is one. */
  filter?: Record<string, unknown>
}

export interface DispatchLines<Line extends DispatchLine> {
  /** The route of the list that leads here. */
  list: string
  second: SecondAmount<Line>
  /** The fields that come with too many decimals. */
  figures: readonly (keyof Line & string)[]
  filterRows: readonly ShowRow<J4Form>[]
  /** Confirming a filter drops the search text. */
  filterDropsKeyword?: boolean
  /** Returns all lines at once. */
  find: (narrowing: Narrowing, flags?: RequestFlags) => Promise<Line[]>
  /** Returns the name of a line for messages. */
  nameOf: (line: Line) => string | undefined
}

/**
 * The lines of many bills that wait to be dispatched, for `DispatchLinesPage`. They are edited, but never added
 * or removed. Unsaved edits outlast searches and filters, even while their lines are hidden.
 */
export function useDispatchLines<Line extends DispatchLine>(definition: DispatchLines<Line>) {
  const { find, filterDropsKeyword } = definition
  /** Null until the user types something. */
  const keyword = ref<string | null>(null)
  const narrowing = ref<Narrowing>({ keyword: null })
  const changes = lineChanges(definition.second, definition.figures)
  const { unsaved, follow } = changes

  const isFiltered = ({ filter = {} }: Narrowing) => Object.values(filter).some((value) => value !== null)
  const isNarrowed = (by: Narrowing) => Boolean(by.keyword) || isFiltered(by)

  async function read(from: Narrowing, flags?: RequestFlags): Promise<Line[]> {
    const found = await find(from, flags)
    found.forEach(changes.settle)
    return found
  }

  /** Returns the lines from the server, with the user's unsaved edits. */
  function takeIn(found: readonly Line[], from: Narrowing): Line[] {
    narrowing.value = from
    return giveKeys(found.map((line) => follow(unsaved.get(line.id) ?? line, line)))
  }

  /** Names lines that the user has edited, but that somebody else has dispatched meanwhile. */
  async function tellGone(found: readonly Line[]): Promise<void> {
    const gone = changes.takeGone(found)
    if (!gone.length) return
    await tellMoved({ lost: gone.map((line) => definition.nameOf(line) ?? '品项') })
    throw new Stopped()
  }

  /** The last search. */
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
    /** Returns the edited lines, including hidden ones. */
    unsaved: () => [...unsaved.values()],
    /** Returns lines whose second amount was only filled in here, and isn't stored: the user hasn't edited them. */
    completed: () => lines.value.filter(changes.isCompleted),
    /** Records a changed line. */
    keep: changes.keep,
    load: () => load(),

    /** Runs before a save. It takes over what others have changed, and names edited lines that no longer wait. */
    async catchUp(): Promise<void> {
      const found = await read({ keyword: null }, { reads: false })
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
     * Runs before lines are dispatched or given up for good. If others have changed the chosen lines, or what the user has
     * edited, or the last search has failed and left the lines of an earlier one on the screen, it shows the present lines,
     * and ends the action. With `isAll`, it does so for new lines, too. Without chosen lines, only a failed search matters.
     */
    async lookAgain(chosen: readonly Line[], isAll = false): Promise<void> {
      const from = asked
      const isShown = isSame(narrowing.value, from)
      if (isShown && !chosen.length) return
      const found = await read(from, { reads: false })
      const theirs = new Map(found.map((line) => [line.id, line]))
      const isSeen = (held: Line) => changes.isSeen(held, theirs.get(held.id))
      const isKnown = isShown && chosen.every(isSeen) && (!isAll || found.length === chosen.length)
      if (isKnown && !changes.isContested()) return
      const ticked = new Set(chosen.map(({ id }) => id))
      const taken = takeIn(found, from)
      for (const line of taken) line.checked = ticked.has(line.id)
      page.showOnly(taken)
      await tellMoved({ contested: changes.takeContested() })
      throw new Stopped()
    },

    /**
     * Stores lines by the request `send`. For the user, their edits still have to be saved, until `markSaved`. After a lost
     * answer, what has arrived isn't taken for the work of others.
     */
    async store<Answer>(sent: readonly Line[], send: () => Promise<Answer>): Promise<Answer> {
      sent.forEach(changes.noteSent)
      const answer = await send()
      sent.forEach(changes.noteStored)
      return answer
    },

    /** Records that the edits of these lines are saved. */
    markSaved(saved: readonly Line[]): void {
      for (const { id } of saved) unsaved.delete(id)
    },

    /** Reads the lines again after some were dealt with. All are hidden first, in case the reading fails. */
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

    /** Sets the supplier. Its price is for one kind of goods, so other lines keep theirs. */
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

/** Returns complete lines for a request, without the key that only the client knows. */
export const sentWhole = <Line extends DispatchLine>(lines: readonly Line[]): Omit<Line, 'uuid'>[] =>
  lines.map(({ uuid: _, ...line }) => line)
