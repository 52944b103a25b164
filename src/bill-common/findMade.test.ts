import { beforeEach, expect, it, test, vi } from 'vitest'
import { store } from '@/core/state/store'
import { Stopped, showConfirm } from '@/ui/messages'
import { findMade, type Creation } from './findMade'

vi.mock('@/ui/messages', async (original) => ({
  ...(await original<object>()),
  showConfirm: vi.fn(() => Promise.resolve()),
}))

const businessDate = 1_766_000_000_123
/** The last second of a day, which many stock counts have. */
const dayEnd = 1_766_000_000_000
const content = { businessDate, billDate: 1, supplierDTO: { id: 's1' }, arriveDate: '' }
const creation: Creation = { content, known: new Set(['known']) }

/** The bill in the list, with a time shortly after the request. */
const twin = {
  id: 'made',
  sysbillCode: 'CG1',
  businessDate,
  billDate: 1_766_000_009_999,
  supplierDTO: { id: 's1', name: 'Supplier' },
  billEmp: '王芳',
}
const listed =
  (...bills: object[]) =>
  async () =>
    bills

beforeEach(() => {
  store.SET_LOGINER({ loginerName: '王芳' })
  vi.mocked(showConfirm).mockClear()
})

test.each<[string, object, string | undefined]>([
  ['takes the one that was sent', {}, 'made'],
  ['takes the one whose date has lost its milliseconds', { businessDate: businessDate - 123 }, 'made'],
  ['takes it though a colleague has changed its supplier', { supplierDTO: { id: 's2' } }, 'made'],
  ['takes it from a list without names', { billEmp: null }, 'made'],
  ['leaves one of another date alone', { businessDate: businessDate + 1000 }, undefined],
  ['leaves a colleague’s alone', { billEmp: '李强' }, undefined],
  ['leaves one alone that was there before', { id: 'known' }, undefined],
])('%s', async (_what, other, id) => {
  expect(await findMade({ findListed: listed({ ...twin, ...other }) }, creation)).toBe(id)
  expect(showConfirm).not.toHaveBeenCalled()
})

it('asks the user if several bills may have the same date', async () => {
  const sent = { ...creation, content: { ...content, businessDate: dayEnd } }
  const { sysbillCode, ...bill } = { ...twin, businessDate: dayEnd }
  const bills = [
    { ...bill, id: 'other', supplierDTO: { id: 's2' } },
    { ...bill, id: 'older', sysbillCode },
    { ...bill, sysBillCode: 'LY2' },
  ]
  vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped())
  expect(await findMade({ findListed: listed(...bills) }, sent)).toBe('made')
  expect(vi.mocked(showConfirm).mock.calls).toEqual([
    [{ message: '单据CG1是刚才生成的吗?' }],
    [{ message: '单据LY2是刚才生成的吗?' }],
  ])
  // The back key closes the question without an answer. A copy has the date of the original.
  vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped(true))
  const copied = { ...creation, isCopy: true }
  await expect(findMade({ findListed: listed(twin) }, copied)).rejects.toBeInstanceOf(Stopped)
})

it('asks the user if the server stores dates only to the minute', async () => {
  const toMinute = { ...twin, businessDate: businessDate - (businessDate % 60_000) }
  expect(await findMade({ findListed: listed(toMinute) }, creation)).toBe('made')
  expect(showConfirm).toHaveBeenCalledExactlyOnceWith({ message: '单据CG1是刚才生成的吗?' })
})

it('reads all pages of the days around the date', async () => {
  const others = Array.from({ length: 50 }, (_, place) => ({ ...twin, id: `${place}`, billEmp: '李强' }))
  const findListed = vi.fn().mockResolvedValueOnce(others).mockResolvedValueOnce([twin])
  expect(await findMade({ findListed }, creation)).toBe('made')
  const [[first], [second]] = findListed.mock.calls as [[{ from: number; to: number }], [{ start: number }]]
  expect([first.from < businessDate - 43e6, first.to > businessDate + 43e6, second.start]).toEqual([
    true,
    true,
    50,
  ])
  expect(await findMade({ findListed: listed(...others) }, creation)).toBeUndefined()
})
