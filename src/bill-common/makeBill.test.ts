import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { knowBill, makeBill } from './makeBill'

const lost = { code: 5000 }
const businessDate = 1_766_000_000_123
const content = { businessDate, billDate: 1_766_000_000_000, supplierDTO: { id: 's1' }, arriveDate: '' }
const sent = { content, lineCount: 2 }

/** The bill as the list would show it, made a little later than it was sent. */
const twin = {
  businessDate,
  billDate: 1_766_000_009_999,
  supplierDTO: { id: 's1', name: 'Supplier' },
  billEmp: '王芳',
  detailCount: 2,
}

beforeEach(() => store.SET_LOGINER({ loginerName: '王芳' }))

it.each<[string, object | undefined, number]>([
  ['takes the bill that has arrived', {}, 1],
  ['makes it once more when none has', undefined, 2],
  ['leaves a bill with other lines alone', { detailCount: 3 }, 2],
  ['leaves one of another date alone', { businessDate: businessDate + 1 }, 2],
  ['leaves one of another supplier alone', { supplierDTO: { id: 's2' } }, 2],
  ['leaves a colleague’s alone', { billEmp: '李强' }, 2],
  ['leaves one alone that was open before', { id: 'old' }, 2],
])('after a lost answer it %s', async (name, other, requests) => {
  knowBill('old')
  const request = vi
    .fn()
    .mockRejectedValueOnce(lost)
    .mockResolvedValue({ storeBills: [{ id: 'again' }] })
  const making = { request, findListed: async () => (other ? [{ ...twin, id: name, ...other }] : []) }
  await expect(makeBill(name, sent, making)).rejects.toBe(lost)
  expect((await makeBill(name, sent, making)).id).toBe(requests === 1 ? name : 'again')
  expect(request).toHaveBeenCalledTimes(requests)
})

it('looks for the bill when the server does not say which one it has made', async () => {
  const request = async () => ({ message: 'ok' })
  const listed = [{ ...twin, id: 'unnamed' }]
  expect((await makeBill('a', sent, { request, findListed: async () => listed })).id).toBe('unnamed')
  expect((await makeBill('b', sent, { request })).id).toBeUndefined()
})
