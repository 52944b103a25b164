import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { takeListPreset } from '@/core/router'
import { Stopped } from '@/ui/messages'
import { useBillList, type BillListDefinition } from './useBillList'

interface Bill {
  id: string
  checked?: boolean
}

vi.mock('@/core/router', async (original) => ({ ...(await original<object>()), takeListPreset: vi.fn() }))
vi.mock('../tellMoved', () => ({ tellMoved: () => Promise.resolve() }))

async function listOf<Form extends object = object>(
  bills: Bill[],
  definition: Partial<BillListDefinition<Bill, Form>>,
) {
  let list!: ReturnType<typeof useBillList<Bill, Form>>
  mount({
    setup() {
      list = useBillList<Bill, Form>({
        family: {} as never,
        filter: { rows: [], reset: () => ({}), body: () => ({}) },
        unfiltered: () => ({}),
        find: () => Promise.resolve(bills),
        ...definition,
      })
      return () => null
    },
  })
  await flushPromises()
  return list
}

const isAudited = ({ id }: Bill) => id === 'audited'

it.each([
  ['all take part', {}, ['new', 'audited'], true],
  ['audited ones take no part', { isAudited }, ['new'], false],
  ['audited ones count, but are ticked one by one', { isAudited, showsAudited: 'counted' }, ['new'], true],
] as const)('ticks bills together where %s', async (_where, definition, ticked, isNoneAll) => {
  const list = await listOf([{ id: 'new' }, { id: 'audited' }], definition)
  list.tickAll(!list.allTicked)
  expect(list.bills.filter(({ checked }) => checked).map(({ id }) => id)).toEqual(ticked)
  // Where audited bills count, the box for all of them needs their ticks, too.
  expect(list.allTicked).toBe(!('showsAudited' in definition))

  expect((await listOf([], definition)).allTicked).toBe(isNoneAll)
})

const server = (bills: Bill[]) => (body: object) => {
  const { start, size } = body as { start: number; size: number }
  return Promise.resolve(bills.slice(start, start + size).map((bill) => ({ ...bill })))
}

it.each([
  [{ paged: false }, 49, [49, true, false]],
  [{ paged: false }, 60, [50, true, true]],
  [{ paged: true }, 60, [60, true, false]],
])('with %j, says that %i bills are all only where it knows', async (definition, count, shown) => {
  const find = server(Array.from({ length: count }, (_none, index) => ({ id: `${index}` })))
  const list = await listOf([], { ...definition, find })
  while (!list.loadFinished) await list.loadMore()
  expect([list.bills.length, list.loadFinished, list.isCut]).toEqual(shown)
})

it.each([
  ['a new one has moved to the next page', (bills: Bill[]) => bills.unshift({ id: 'new' })],
  ['a removed one has moved to the page before', (bills: Bill[]) => bills.shift()],
])('does not report a bill as changed that %s', async (_what, change) => {
  const bills = Array.from({ length: 100 }, (_none, index) => ({ id: `${index}` }))
  const audit = vi.fn()
  const list = await listOf([], {
    family: { can: () => true } as never,
    find: server(bills),
    paged: true,
    alwaysSelecting: true,
    batch: [{ text: 'audit', run: ({ lookAgain }) => lookAgain().then(audit) }],
  })
  await list.loadMore()
  for (const bill of list.bills) bill.checked = ['49', '50'].includes(bill.id)
  change(bills)
  await list.buttons[0]?.run()
  expect(audit).toHaveBeenCalled()
})

it('keeps the ticks of all pages when others have changed one of the bills', async () => {
  const bills = Array.from({ length: 100 }, (_none, index) => ({ id: `${index}`, money: 1 }))
  const list = await listOf([], {
    family: { can: () => true } as never,
    find: server(bills),
    paged: true,
    isAudited: ({ id }) => id === '3',
    showsAudited: true,
    alwaysSelecting: true,
    batch: [{ text: 'audit', run: ({ lookAgain }) => lookAgain() }],
  })
  await list.loadMore()
  for (const bill of list.bills) bill.checked = ['3', '70'].includes(bill.id)
  bills[70] = { id: '70', money: 2 }
  await expect(list.buttons[0]?.run()).rejects.toBeInstanceOf(Stopped)
  expect(list.bills.filter(({ checked }) => checked)).toMatchObject([{ money: 1 }, { money: 2 }])
})

it('moves default dates on after midnight, and keeps the rest of the filter', async () => {
  interface Form {
    begin?: string
    end?: string
    goods?: string
  }
  let today = 'Monday'
  const sent = vi.fn((_body: object) => Promise.resolve([]))
  vi.mocked(takeListPreset).mockReturnValueOnce({})
  const list = await listOf<Form>([], {
    filter: { rows: [], reset: () => ({ begin: today, end: today }), body: (form) => form },
    applyPreset: (_preset, { confirm }) => confirm({ begin: 'Friday', end: today, goods: 'rice' }),
    find: sent,
  })
  expect(list.isFiltered).toBe(true)
  today = 'Tuesday'
  await list.search()
  expect(sent.mock.calls.map(([body]) => body)).toMatchObject([
    { begin: 'Friday', end: 'Monday', goods: 'rice' },
    { begin: 'Friday', end: 'Tuesday', goods: 'rice' },
  ])
})
