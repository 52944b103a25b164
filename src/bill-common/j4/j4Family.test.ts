import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyHttp } from '@/server'
import { j4Actions } from './j4Actions'
import { defineJ4Family, type J4Definition, type UserPlace } from './j4Family'
import type { J4Header } from './j4Header'
import { useJ4Bill } from './useJ4Bill'
import type { BillLine } from '../lines'

const cars = {
  ...{ list: 'carBill', details: 'carBillDetails', title: '加工单', resource: 'cars' },
  user: 'query',
  isEditable: () => true,
} as const

const family = (more: Partial<J4Definition<J4Header, BillLine>> = {}) =>
  defineJ4Family<J4Header, BillLine, 'carBill'>({ ...cars, ...more, rights: 'carBill' })

beforeEach(() => {
  store.$reset()
  store.SET_LOGINER({ loginerShopId: 's', loginerId: 'u' })
})

it.each<[UserPlace, string, object]>([
  ['path', '/b%2F1/users/u', {}],
  ['first', '/users/u/b%2F1', {}],
  ['query', '/b%2F1', { userId: 'u' }],
  ['both', '/b%2F1/users/u', { userId: 'u' }],
  ['none', '/b%2F1', {}],
])('names the user of an order by "%s"', async (place, path, query) => {
  const put = vi.spyOn($qyHttp, 'requestPut').mockResolvedValue({})
  const { requests } = family({ userOf: { modify: place }, sentContent: () => ({ sent: true }) })
  await requests.save('b/1', {})
  expect(put).toHaveBeenLastCalledWith({
    url: `/mbapi/accounts/s/cars${path}`,
    query: { ...query, m: 'modify' },
    data: { sent: true },
  })
  await requests.operation('agree', false)('b', { billMemo: '' })
  expect(put.mock.lastCall?.[0]).toMatchObject({ query: { userId: 'u', m: 'agree' }, data: undefined })
})

it('finds bills under the family’s answer key, and reads them without naming the user after a refusal', async () => {
  const { requests } = family({ answerKey: 'carBills', readsTwice: true })
  vi.spyOn($qyHttp, 'requestPost').mockResolvedValue({ carBills: [{ id: '7' }] })
  expect(await requests.create({})).toEqual({ storeBills: [{ id: '7' }] })
  expect(await requests.list({})).toEqual([{ id: '7' }])

  const get = vi
    .spyOn($qyHttp, 'requestGet')
    .mockRejectedValueOnce({})
    .mockResolvedValue({ carBills: [{ id: '7' }] })
  expect(await requests.read('7')).toEqual({ id: '7' })
  expect(get.mock.calls.map(([{ url }]) => url.replace(/.*cars/, ''))).toEqual(['/7/users/u', '/7'])
})

it('does not compile with an unknown right, a button of other bills or a missing approval', () => {
  // Never called: only the type check judges these lines.
  const wrong = () => [
    // @ts-expect-error no such function
    family().can('sav'),
    // @ts-expect-error a function of other types of bills
    useJ4Bill(family(), [j4Actions(family()).recheck]),
    // @ts-expect-error types of bills that can be submitted must describe their approval
    defineJ4Family<J4Header, BillLine, 'breakBill'>({ ...cars, rights: 'breakBill' }),
  ]
  expect(wrong).toBeTypeOf('function')
})
