import { nextTick, ref, watch } from 'vue'
import type { ListedBill } from './useBillList'

/** A bill, and how much of its card is above the view, in pixels. */
interface Place {
  id?: string
  cut: number
}

interface BatchList {
  selecting: boolean
  bills: readonly ListedBill[]
  /** Without those that batch mode hides. */
  shownBills: readonly ListedBill[]
}

/** More cards than `NearRows` draws ahead, above the view. */
const CARDS_ABOVE = 20

function placeIn(scroller: HTMLElement): Place {
  const { top } = scroller.getBoundingClientRect()
  const cards = Array.from(scroller.querySelectorAll<HTMLElement>('[data-id]'))
  const first = cards.find((card) => card.getBoundingClientRect().bottom > top)
  return first ? { id: first.dataset.id, cut: top - first.getBoundingClientRect().top } : { cut: 0 }
}

/**
 * Keeps the user's place in a list of bills when batch mode hides some of them: it begins with the next bill that stays.
 * Users who haven't scrolled since return to their old place. The card of each bill has its id in `data-id`.
 */
export function useBatchPlace(scrollerOf: () => HTMLElement | undefined, listOf: () => BatchList) {
  /** The user's place before batch mode, and the scroll position with which batch mode began. */
  let before: Place & { scrollTop?: number } = { cut: 0 }
  /** Bills that must be drawn at once, since the place of another one depends on their heights. */
  const drawn = ref<string[]>([])

  async function scrollTo(scroller: HTMLElement, { id = '', cut }: Place): Promise<void> {
    const ids = listOf().shownBills.map((bill) => bill.id)
    const index = ids.indexOf(id)
    drawn.value = ids.slice(Math.max(0, index - CARDS_ABOVE), index + 1)
    // A list that gets shorter than its scroll position would stay at its end, and run on with each page that arrives.
    scroller.scrollTop = 0
    await nextTick()
    scroller.querySelector(`[data-id="${CSS.escape(id)}"]`)?.scrollIntoView()
    scroller.scrollTop += cut
  }

  watch(
    () => listOf().selecting,
    async (isOn) => {
      const scroller = scrollerOf()
      if (!scroller) return
      const place = placeIn(scroller)
      if (!isOn) return scrollTo(scroller, scroller.scrollTop === before.scrollTop ? before : place)
      if (scroller.scrollTop) {
        const { bills, shownBills } = listOf()
        const rest = bills.slice(bills.findIndex(({ id }) => id === place.id))
        const next = rest.find((bill) => shownBills.includes(bill)) ?? shownBills.at(-1)
        await scrollTo(scroller, next?.id === place.id ? place : { id: next?.id, cut: 0 })
      }
      before = { ...place, scrollTop: scroller.scrollTop }
    },
  )

  return { drawn }
}
