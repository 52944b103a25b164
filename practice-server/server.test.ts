// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { serve } from './server'
import type { World } from './world'

interface Envelope {
  result: boolean
  data: Record<string, unknown> & Record<string, Record<string, unknown>[]>
}

let worlds: Map<string, World>
let token: string

async function send(verb: string, url: string, body?: unknown, world = ''): Promise<Envelope> {
  const answer = await serve(worlds, { verb, url, body, cookies: { 'practice-world': world } })
  return answer?.body as Envelope
}

const login = (fields = {}, world?: string) =>
  send('POST', '/mbapi/login/', { username: 'store', password: '123456', deviceId: 'A', ...fields }, world)

/** Sends a signed-in request; the path may contain a query string. */
const call = (verb: string, path: string, body?: unknown, loginFlag = token) =>
  send(verb, `/mbapi/accounts/s01/${path}${path.includes('?') ? '&' : '?'}loginFlag=${loginFlag}`, body)

beforeEach(async () => {
  worlds = new Map()
  token = String((await login()).data.accounts?.[0]?.loginFlag)
})

test('a sign-in on a second device first asks, then ends the other one', async () => {
  expect((await login({ deviceId: 'B' })).data).toEqual({ alreadyLoggedIn: true })
  expect((await call('GET', 'users/u1/goods')).result).toBe(true)

  expect((await login({ deviceId: 'B', forceLogin: true })).data.accounts).toHaveLength(1)
  expect((await call('GET', 'users/u1/goods')).data.errorCode).toBe('403')
  expect((await call('GET', 'users/u1/goods', undefined, 'unknown')).data.errorCode).toBe('402')

  await login({ username: 'kiosk' })
  expect((await login({ username: 'kiosk', deviceId: 'B', forceLogin: true })).data).toEqual({
    alreadyLoggedIn: false,
  })
})

test('lookups search and page, and `m` selects another list', async () => {
  const names = async (query: string) =>
    (await call('GET', `users/u1/${query}`)).data.shops?.map(({ name }) => name)
  expect(await names('shops?start=1&size=2')).toEqual(['河滨广场店', '大学城店'])
  expect(await names('shops?start=0&size=-1&keyword=md04')).toEqual(['北站店'])
  expect(await names('shops?m=getRdcByUserHouse')).toEqual(['城东配送中心'])
})

test('a save adds, changes and removes lines, and adds a line twice if it is sent twice', async () => {
  const [created] = (await call('POST', 'stockinbills', { detailAdd: [{ memo: 'a' }, { memo: 'b' }] })).data
    .storeBills as { id: string }[]
  const path = `stockinbills/${created?.id}/users/u1`
  const lines = async () =>
    (await call('GET', path)).data.storeBills?.[0]?.details as { id: string; memo: string }[]
  const [a, b] = await lines()

  const added = { memo: 'c', changeType: 'add' }
  const payload = { billState: 1, details: [], detailMdf: [{ id: b?.id, memo: 'B' }], detailDel: [a] }
  await call('PUT', `${path}?m=modify`, { ...payload, detailAdd: [added] })
  await call('PUT', `${path}?m=modify`, { detailAdd: [added] })
  expect(await lines()).toEqual([
    { id: b?.id, memo: 'B' },
    { id: expect.any(String), memo: 'c' },
    { id: expect.any(String), memo: 'c' },
  ])

  for (const wrong of [{ detailMdf: [b], detailDel: [b] }, { detailMdf: [a] }, { detailDel: [a] }]) {
    expect((await call('PUT', `${path}?m=modify`, wrong)).result).toBe(false)
  }
  expect(await lines()).toHaveLength(3)
})

test.each([{ body: (ids: string[]) => ids }, { body: (ids: string[]) => ({ ...ids }) }])(
  'a batch audit moves the bills, and an audited bill refuses another save ($body)',
  async ({ body }) => {
    const open = async () =>
      (await call('POST', 'stockinbills/users/u1', { billState: '0', size: 50 })).data.storeBills ?? []
    const ids = (await open()).map(({ id }) => String(id))
    expect(ids.length).toBeGreaterThan(1)

    expect((await call('PUT', 'stockinbills/users/u1?m=batchCheck', body(ids))).data.message).toBe('审核成功')
    expect(await open()).toEqual([])
    const late = await call('PUT', `stockinbills/${ids[0]}/users/u1?m=modify`, { billMemo: 'late' })
    expect(late.data.errorCode).toBe('1')
  },
)

test.each([
  ['audited', { billState: 1 }, false],
  ['in approval', { progress: '1' }, true],
  ['approved', { progress: '-2' }, true],
  ['at the scale', { weightState: 1 }, false],
])('a bill that is %s takes no changes', async (_state, bill, takesPictures) => {
  const [newest] = (await call('POST', 'stockinbills/users/u1', {})).data.storeBills ?? []
  await send('POST', '/practice/change', { resource: 'stockinbills', bill })
  const path = `stockinbills/${String(newest?.id)}/users/u1`
  for (const m of ['modify', 'weighBill', 'submitStoreBill', 'refreshAccounts']) {
    expect((await call('PUT', `${path}?m=${m}`, { billMemo: 'late' })).data.errorCode).toBe('1')
  }
  const upload = `/mbapi/upload/billId/${String(newest?.id)}/uploadPictures?loginFlag=${token}`
  expect((await send('POST', upload)).result).toBe(takesPictures)
  await call('PUT', `${path}?m=unWeighBill`, { billMemo: 'late' })
  expect((await call('GET', path)).data.storeBills?.[0]?.billMemo).toBe('')
})

test('an account without the right is refused, and creating a bill returns only its id', async () => {
  const create = () => call('POST', 'stockinbills', { businessDate: 1_766_000_000_123, detailAdd: [{}] })
  expect((await create()).data.storeBills).toEqual([{ id: expect.any(String) }])
  await send('POST', '/practice/settings', { rights: { 'shopStockInBill.add': false } })
  expect((await create()).result).toBe(false)
})

test('a bill, its pictures and its list are hidden from an account that may not view them', async () => {
  const [bill] = (await call('POST', 'breakBills/users/u1', {})).data.storeBills ?? []
  const results = async () => {
    const id = String(bill?.id)
    const pictures = `/mbapi/upload/billId/${id}/getAnnexByBillId?loginFlag=${token}`
    const answers = [
      call('GET', `breakBills/${id}`),
      call('POST', 'breakBills/users/u1', {}),
      send('GET', pictures),
    ]
    return (await Promise.all(answers)).map(({ result }) => result)
  }
  expect(await results()).toEqual([true, true, true])
  await send('POST', '/practice/settings', { rights: { 'breakBill.view': false } })
  expect(await results()).toEqual([false, false, false])
})

test.each([
  ['shoporders', 'goodsSend', 'pageList4ShopOrderSend', 'goodsOrderSends', 'sendDetail'],
  ['stockApplies', 'assignRight', 'pageList4StockSendRight', 'stockApplyBillDetails', 'details'],
])(
  'goods that two people dispatch at once (%s) are dispatched once',
  async (resource, m, read, rows, sent) => {
    const path = `${resource}/users/u1?m=`
    const bills = await call('POST', `${resource}/users/u1?m=pageList4StockSendLeft`, {})
    const billId = bills.data.stockApplyBills?.map(({ id }) => id).join(',')
    const [row] = (await call('POST', path + read, { billId })).data[rows] ?? []
    const dispatch = () => call('PUT', path + m, { [sent]: [row] })
    expect((await dispatch()).data.message).toBe('分派成功')
    expect((await dispatch()).data.errorCode).toBe('1')
  },
)

test('a list applies all filters, to the minute, and leaves out the lines', async () => {
  // 2025-12-18 03:33:20 in the users' time zone.
  await call('POST', 'stockinbills', { businessDate: 1_766_000_000_123, detailAdd: [{ inHouseDTO: {} }] })
  const list = async (businessDateEnd: string, more = {}) => {
    const asked = { businessDateStart: '2025-12-18', businessDateEnd, ...more }
    return (await call('POST', 'stockinbills/users/u1', asked)).data.storeBills
  }
  expect(await list('2025-12-18 03:33')).toEqual([])
  const [bill] = (await list('2025-12-18 03:34')) ?? []
  expect(bill).toMatchObject({ businessDate: 1_766_000_000_000, detailCount: 1 })
  expect(bill).not.toHaveProperty('details')
  expect(await list('2025-12-18', { misspelt: 1 })).toBeUndefined()
})

test('a fault affects only the next matching call, and only in its own world', async () => {
  const goods = () => call('GET', 'users/u1/goods')
  await send('POST', '/practice/refuse', { path: '/users/*/goods', errorCode: '405' }, 'other')
  expect((await goods()).result).toBe(true)

  await send('POST', '/practice/refuse', { verb: 'GET', path: '/users/*/goods', errorCode: '405' })
  expect((await call('GET', 'users/u1/shops')).result).toBe(true)
  expect((await goods()).data.errorCode).toBe('405')
  expect((await goods()).result).toBe(true)
})

test('the log contains no passwords, and unknown controls return nothing', async () => {
  const { data } = await send('GET', '/practice/requests?path=/login')
  expect(data).toMatchObject([{ body: { username: 'store', deviceId: 'A' } }])
  expect(JSON.stringify(data)).not.toContain('123456')
  expect((await send('GET', '/practice/constructor')).result).toBe(false)
})
