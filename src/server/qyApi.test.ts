import { beforeEach, expect, test, vi } from 'vitest'
import { store } from '@/core/state/store'
import { callApi } from './api'
import { $qyApi } from './qyApi'

const { requestPut, requestPost } = vi.hoisted(() => ({ requestPut: vi.fn(), requestPost: vi.fn() }))
vi.mock('./http', () => ({ $qyHttp: { requestPut, requestPost } }))

const refusal = { errorCode: '1', message: 'M' }
const save = () => $qyApi('stockInBill4cld.saveOrder', 'B1')

beforeEach(() => {
  requestPut.mockReset().mockResolvedValue({ saved: true })
  requestPost.mockReset().mockResolvedValue({})
  store.SET_LOGINER({ loginerShopId: 'S', loginerId: 'U' })
})

test('sends each time it is awaited, without the overrides of earlier calls', async () => {
  const call = save()
  store.SET_LOGINER({ loginerShopId: 'other' })
  const bound = call({ data: { id: 'B1' }, query: { flag: 1 }, loading: false })
  expect(requestPut).not.toHaveBeenCalled()

  expect(await bound).toEqual({ saved: true })
  await call({ loading: null })

  const url = '/mbapi/accounts/S/stockInBill/B1/users/U'
  expect(requestPut.mock.calls).toEqual([
    [{ url, data: { id: 'B1' }, query: { m: 'modify', flag: 1 }, loading: false }],
    [{ url, data: {}, query: { m: 'modify' } }],
  ])
})

test('a call passed to then() takes the previous result as its overrides; a list of ids stays a list', async () => {
  await Promise.resolve({ data: ['B1', 'B2'] }).then($qyApi('stockOrderBill4cld.checkMulity'))
  expect(requestPut.mock.calls[0]?.[0]).toMatchObject({ data: { 0: 'B1', 1: 'B2' } })
})

test("an operation's own flags apply unless the caller overrides them", async () => {
  const check = $qyApi('shopStraightOrderBill.checkOrder', 'B1')
  await check
  await check({ autoErrorMsg: true, responseComplete: true })
  expect(requestPut.mock.calls).toMatchObject([
    [{ autoErrorMsg: false }],
    [{ autoErrorMsg: true, responseComplete: true }],
  ])
})

test('without await, later handlers receive a failure', async () => {
  requestPut.mockRejectedValue(refusal)
  const next = vi.fn()
  const failed = vi.fn()
  await save().then(next).catch(failed)
  await save()({ data: {} }).catch(failed)
  expect(failed.mock.calls).toEqual([[refusal], [refusal]])
  expect(next).not.toHaveBeenCalled()
})

test('awaited or returned from a handler, a call continues only after success', async () => {
  const reached: string[] = []
  const run = async (name: string) => {
    try {
      await save()
      reached.push(name)
    } finally {
      reached.push(`${name} finally`)
    }
  }
  const chain = (name: string) =>
    Promise.resolve()
      .then(save)
      .then(() => reached.push(name))
      .catch(() => reached.push(`${name} catch`))

  await Promise.all([run('awaited'), chain('returned')])
  expect(reached.sort()).toEqual(['awaited', 'awaited finally', 'returned'])

  reached.length = 0
  requestPut.mockRejectedValue(refusal)
  run('awaited')
  chain('returned')
  await new Promise((resolve) => setTimeout(resolve))
  expect(requestPut).toHaveBeenCalledTimes(4)
  expect(reached).toEqual([])
})

test('report operations return a function that sends at once and continues only after success', async () => {
  const reached = vi.fn()
  requestPost.mockResolvedValueOnce({ suppliers: [1] }).mockRejectedValueOnce(refusal)
  const find = $qyApi('reportForm.getSupplier')
  await find().then(reached)
  find().then(reached, reached)
  await new Promise((resolve) => setTimeout(resolve))
  expect(reached.mock.calls).toEqual([[[1]]])
})

test('callApi sends at once, and its failures can be caught', async () => {
  requestPut.mockRejectedValue(refusal)
  await expect(callApi('stockInBill4cld.saveOrder', 'B1', { data: { id: 'B1' } })).rejects.toBe(refusal)
  await expect(callApi('stockInBill4cld.checkMulity', undefined, { loading: false })).rejects.toBe(refusal)
  expect(requestPut.mock.calls).toMatchObject([[{ data: { id: 'B1' } }], [{ loading: false }]])
})

test('an unknown name sends nothing', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const names = ['nothing.saveOrder', 'stockInBill4cld.nothing', 'stockInBill4cld']
  expect(names.map((name) => $qyApi(name as 'common.login'))).toEqual([false, false, false])
  expect(warn).toHaveBeenCalledWith('warn:api接口命名有误')
})

test('the compiler checks names and arguments', () => {
  // Never called: only the type check matters.
  const wrong = () => [
    // @ts-expect-error no such operation
    $qyApi('stockInBill4cld.saveOrdr', 'B1'),
    // @ts-expect-error the bill id is missing
    $qyApi('stockInBill4cld.saveOrder'),
    // @ts-expect-error the bill id is missing
    callApi('stockInBill4cld.saveOrder', { data: {} }),
    // @ts-expect-error the bill id is missing, and the answer described
    callApi<{ message: string }>('stockInBill4cld.saveOrder', { data: {} }),
  ]
  expect(wrong).toBeTypeOf('function')
})
