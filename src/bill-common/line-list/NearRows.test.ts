import { mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { h, nextTick, ref } from 'vue'
import NearRows from './NearRows.vue'

afterEach(() => vi.unstubAllGlobals())

type Entry = Pick<
  IntersectionObserverEntry,
  'isIntersecting' | 'target' | 'boundingClientRect' | 'rootBounds'
>

/** Stands in for the browser, and reports which elements are near the view. */
function playObserver() {
  const reports = new Map<Element, (entries: Entry[]) => void>()
  class Observer {
    constructor(readonly report: (entries: Entry[]) => void) {}
    observe(target: Element) {
      reports.set(target, this.report)
    }
    unobserve() {}
  }
  vi.stubGlobal('IntersectionObserver', Observer)
  return async (target: Element, isIntersecting: boolean, top = 0, height = 150) => {
    const [boundingClientRect, rootBounds] = [new DOMRect(0, top, 300, height), new DOMRect(0, 0, 300, 600)]
    reports.get(target)?.([{ target, isIntersecting, boundingClientRect, rootBounds }])
    await nextTick()
  }
}

it('draws the first rows at once, others near the view, and keeps those that are needed', async () => {
  const see = playObserver()
  const needed = ref(-1)
  const list = mount(NearRows<number>, {
    props: {
      rows: Array.from({ length: 25 }, (_, row) => row),
      rowKey: (row) => row,
      height: 100,
      stays: (row) => row === needed.value,
    },
    slots: { default: ({ row }: { row: number }) => h('input', { value: row }) },
    attachTo: document.body,
  })
  const drawn = () => list.findAll('input').map(({ element }) => Number(element.value))
  const placeOf = (row: number) => list.findAll('.near-view .near-view')[row]?.element as HTMLElement
  expect(drawn()).toEqual([0, 1, 2, 3])
  await see(placeOf(4), true)
  expect(drawn()).toEqual([0, 1, 2, 3, 4])

  // Row 0 is scrolled away, row 1 has the focus, row 2 is folded away, and row 3's group is just folding.
  list.findAll('input')[1]?.element.focus()
  await see(placeOf(0), false, 2000)
  await see(placeOf(1), false, 2000)
  await see(placeOf(2), false, 0, 0)
  await see(placeOf(3), false, 300)
  expect(drawn()).toEqual([1, 2, 3, 4])
  expect(placeOf(0).style.height).toBe('150px')
  list.findAll('input')[0]?.element.blur()
  await nextTick()
  expect(drawn()).toEqual([2, 3, 4])

  needed.value = 24
  await nextTick()
  expect(drawn()).toEqual([2, 3, 4, 24])
})
