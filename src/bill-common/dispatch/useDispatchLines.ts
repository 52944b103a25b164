import { computed, reactive, ref } from 'vue'
import { useLeaveGuard } from '@/core/router'
import { usePagedList } from '@/ui/kit/list'
import { showConfirm } from '@/ui/messages'
import { answerOf } from '../answerOf'
import FilterPage from '../bill-list/FilterPage.vue'
import type { J4Form } from '../j4/j4List'
import { useTicks } from '../line-list/useTicks'
import { giveKeys, markEdited } from '../lines'
import { openPopup } from '../popups/popups'
import type { ShowRow } from '../rows/rows'
import { choiceFilter } from './choices'
import { settleFigures, type DispatchLine, type GoodsSupplier, type SecondAmount } from './dispatchLine'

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
  /** Gives all lines at once. Not an async function: one that awaits `$qyApi` never tells a failure. */
  find: (narrowing: Narrowing) => PromiseLike<Line[]>
}

/**
 * The lines of many bills that wait to be dispatched, for `DispatchLinesPage`. They are changed, but never added
 * or removed. What isn't saved yet outlasts searches and filters, also while its line doesn't show.
 */
export function useDispatchLines<Line extends DispatchLine>(definition: DispatchLines<Line>) {
  const { second, find, filterDropsKeyword } = definition
  /** Null until something is typed. */
  const keyword = ref<string | null>(null)
  const narrowing = ref<Narrowing>({ keyword: null })
  /** Changed lines by their ids. */
  const unsaved = new Map<string, Line>()

  const isNarrowed = ({ keyword: text, filter = {} }: Narrowing) =>
    Boolean(text) || Object.values(filter).some((value) => value !== null)

  /** The line as it arrives, with what the user has changed in it. */
  function takeIn(line: Line): Line {
    settleFigures(line, second, definition.figures)
    const held = unsaved.get(line.id)
    if (!held) return line
    const { supplierDTO, priceWithTax, waitAmount, changeType, [second.field]: secondAmount } = held
    const edits = { supplierDTO, priceWithTax, waitAmount, changeType, [second.field]: secondAmount }
    return Object.assign(held, line, edits, { checked: false })
  }

  let asked: Narrowing = narrowing.value
  const page = usePagedList<Line>(async () => {
    const found = await answerOf(find(asked))
    const ids = new Set(found.map(({ id }) => id))
    // All lines are here: the others don't wait any more.
    if (!isNarrowed(asked)) for (const id of unsaved.keys()) if (!ids.has(id)) unsaved.delete(id)
    narrowing.value = asked
    return giveKeys(found.map(takeIn))
  })
  const lines = page.data
  const { allTicked, tickAll, tickedLines } = useTicks(lines, lines)

  function load(filter?: Record<string, unknown>): Promise<void> {
    asked = { keyword: filter && filterDropsKeyword ? null : keyword.value, filter }
    return page.reload()
  }

  /** Takes note of a changed line. */
  function keep(line: Line): void {
    markEdited(line)
    unsaved.set(line.id, line)
  }

  const filter = choiceFilter(definition.filterRows)
  const form = reactive<J4Form>({})
  let isConfirmed = false

  useLeaveGuard(({ name }) => {
    if (name !== definition.list) return true
    return showConfirm({ message: '若已修改,请先保存单据<br/>是否关闭页面?' }).then(
      () => true,
      () => false,
    )
  })

  void load()

  return reactive({
    lines,
    keyword,
    narrowing,
    isNarrowed: computed(() => isNarrowed(narrowing.value)),
    failed: page.listError,
    allTicked,
    tickAll,
    ticked: () => tickedLines() as Line[],
    /** Changed lines, whether or not they show. */
    unsaved: () => [...unsaved.values()],
    keep,
    load: () => load(),

    /** The server has what was changed in these lines. */
    markSaved(saved: readonly Line[]): void {
      for (const { id } of saved) unsaved.delete(id)
    },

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
        keep(line)
      }
    },
  })
}

/** Lines as they are sent: whole, without the key that only the screen knows. */
export const sentWhole = <Line extends DispatchLine>(lines: readonly Line[]): Omit<Line, 'uuid'>[] =>
  lines.map(({ uuid: _, ...line }) => line)
