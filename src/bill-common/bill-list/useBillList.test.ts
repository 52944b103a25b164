import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { useBillList, type BillListDefinition } from './useBillList'

interface Bill {
  id: string
  checked?: boolean
}

async function listOf(bills: Bill[], definition: Partial<BillListDefinition<Bill, object>>) {
  let list!: ReturnType<typeof useBillList<Bill, object>>
  mount({
    setup() {
      list = useBillList<Bill, object>({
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
  // Until the audited one is ticked too, a second tap ticks again.
  expect(list.allTicked).toBe(!('showsAudited' in definition))

  expect((await listOf([], definition)).allTicked).toBe(isNoneAll)
})

it('takes no bill for changed that a new one has pushed on to the next page', async () => {
  const bills = Array.from({ length: 50 }, (_none, index) => ({ id: `${index}` }))
  const find = (body: object) => {
    const { start, size } = body as { start: number; size: number }
    return Promise.resolve(bills.slice(start, start + size).map((bill) => ({ ...bill })))
  }
  const audit = vi.fn()
  const list = await listOf([], {
    family: { can: () => true } as never,
    find,
    alwaysSelecting: true,
    batch: [{ text: 'audit', run: ({ lookAgain }) => lookAgain().then(audit) }],
  })
  list.tickAll(true)
  bills.unshift({ id: 'new' })
  await list.buttons[0]?.run()
  expect(audit).toHaveBeenCalled()
})
