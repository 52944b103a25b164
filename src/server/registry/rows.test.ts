/*
 * Checks how `rows` turns a path, fixed parameters and arguments into a request. The sample rows
 * are called while the table is built, so the login record is set before it.
 */
import { expect, test } from 'vitest'
import { store } from '@/core/state/store'
import { del, filePost, get, post, put } from './rows'

store.SET_LOGINER({ loginerShopId: 'S', loginerId: 'U' })

/**
 * Takes one argument, `billId`; its slash, space and Chinese character must be escaped to stay
 * within one path segment.
 */
const copy = put('/accounts/{shopId}/salesout/{billId}', { userId: '{userId}', m: 'copy' })
/**
 * The path has no `{flag}`, so `args` names it. False must arrive as false, not be treated as
 * missing.
 */
const batch = put('/x', { m: 'batchCheck', unScanItemFlag: '{flag}' }, { args: ['flag?'] })
/**
 * `houses('A')` asks about A; an empty string counts as not given and falls back to S.
 */
const houses = get('/accounts/{accountId|shopId}/users/{userId}/houses', { m: 'list' })

test.each([
  [
    'ids in path and parameters',
    copy('B/1 牛'),
    {
      type: 'requestPut',
      url: '/mbapi/accounts/S/salesout/B%2F1%20%E7%89%9B',
      query: { userId: 'U', m: 'copy' },
      data: {},
    },
  ],
  ['a missing parameter', batch(), { query: { m: 'batchCheck', unScanItemFlag: undefined } }],
  ['a parameter that is false', batch(false), { query: { m: 'batchCheck', unScanItemFlag: false } }],
  [
    'fixed parameters of a GET in its data',
    houses('A'),
    { type: 'requestGet', url: '/mbapi/accounts/A/users/U/houses', data: { m: 'list' }, query: {} },
  ],
  ["the user's organisation for an empty one", houses(''), { url: '/mbapi/accounts/S/users/U/houses' }],
  [
    'arguments in the order of the row',
    del('/{a}/{b}', {}, { args: ['b', 'a'] })('1', '2'),
    { type: 'requestDel', url: '/mbapi/2/1' },
  ],
  [
    'a fixed body and flags',
    post('/x', {}, { data: [], loading: false })(),
    { type: 'requestPost', data: [], loading: false },
  ],
  ['an upload', filePost('/hsm/upload', { entityName: 'StoreBill' })(), { type: 'requestFilePost' }],
])('fills in %s', (_, request, expected) => {
  expect(request).toMatchObject(expected)
})
