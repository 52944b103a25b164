import { createServer, type IncomingMessage, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { secureHostList } from '@/core/pure/settings'
import { store } from '@/core/state/store'
import { SignedOut, Stopped } from '@/ui/messages'
import { getServerOrigin } from './address'
import { $qyHttp } from './http'

const { jpushCleanAlias, fileTransfer, replace } = vi.hoisted(() => {
  // The simulated XMLHttpRequest has no time-outs; without it, axios uses Node's own connections.
  vi.stubGlobal('XMLHttpRequest', undefined)
  Object.defineProperty(FormData.prototype, Symbol.toStringTag, { value: 'FormData' })
  return {
    jpushCleanAlias: vi.fn(() => Promise.reject(new Error('no push service'))),
    fileTransfer: vi.fn(),
    replace: vi.fn(),
  }
})
vi.mock('@/device/bridge', () => ({ $qyNative: { jpushCleanAlias, fileTransfer } }))
vi.mock('@/core/router', () => ({ router: { replace } }))

interface Received {
  method?: string
  url?: string
  type?: string
  body: string
}

const received: Received[] = []
let respond: (response: ServerResponse, request: Received) => void

const answer =
  (body: unknown, status = 200) =>
  (response: ServerResponse) => {
    response.statusCode = status
    response.end(typeof body === 'string' ? body : JSON.stringify(body))
  }
const refuse = (data: object) => answer({ result: false, data }, 400)

async function serve(request: IncomingMessage, response: ServerResponse) {
  let body = ''
  for await (const chunk of request) body += chunk
  const { method, url, headers } = request
  received.push({ method, url, type: headers['content-type'], body })
  respond(response, { method, url, body })
}
const server = createServer(serve)

const dialog = () => document.querySelector<HTMLElement>('.van-dialog:not([style*="display: none"])')
const isLoading = () => document.querySelector('.van-toast--loading:not([style*="display: none"])') !== null
const press = (button: 'confirm' | 'cancel') =>
  dialog()?.querySelector<HTMLElement>(`.van-dialog__${button}`)?.click()
const shown = (text: string) => vi.waitFor(() => expect(dialog()?.textContent).toContain(text))
const gone = () => vi.waitFor(() => expect(dialog()).toBeNull())

/** Collects a call's value or failure; the record stays empty while the call is pending. */
function follow(call: Promise<unknown>) {
  const outcome: { value?: unknown; failure?: unknown } = {}
  call.then(
    (value) => (outcome.value = value),
    (failure) => (outcome.failure = failure),
  )
  return outcome
}

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  store.SETSTATE({ netAddressX: `127.0.0.1:${(server.address() as AddressInfo).port}` })
})
afterAll(() => {
  server.closeAllConnections()
  server.close()
})
beforeEach(() => {
  received.length = 0
  replace.mockClear()
  store.SET_LOGINER({ loginFlag: 'T' })
})

test('each verb sends its parameters where the server expects them', async () => {
  respond = answer({ result: true, data: null, message: 'M' })
  const options = { url: '/mbapi/x', data: { m: '@d', none: null }, query: { m: 'q', loginFlag: 'old' } }

  expect(await $qyHttp.requestGet(options)).toEqual({})
  expect(await $qyHttp.requestDel({ ...options, responseComplete: true })).toMatchObject({ message: 'M' })
  store.SET_LOGINER({ loginFlag: '' })
  await $qyHttp.requestPut({ url: '/mbapi/x', data: ['a'] })
  const fields = [
    { name: 'input_files[]', value: 'p' },
    { name: 'input_files[]', value: 'p' },
    { name: 'del_filename', value: '' },
  ]
  expect(await $qyHttp.requestFilePost({ url: '/mbapi/x', data: fields })).toMatchObject({ message: 'M' })

  expect(received).toMatchObject([
    { method: 'GET', url: '/mbapi/x?m=@d&loginFlag=T', body: '' },
    { method: 'DELETE', url: '/mbapi/x?m=q&loginFlag=T', body: '{"m":"@d","none":null}' },
    { method: 'PUT', url: '/mbapi/x', type: 'application/json', body: '["a"]' },
    { method: 'POST', url: '/mbapi/x', type: expect.stringMatching(/^multipart\/form-data; ?boundary=/) },
  ])
  const names = [...(received[3]?.body.matchAll(/ name="([^"]*)"/g) ?? [])].map(([, name]) => name)
  expect(names).toEqual(['input_files[]', 'input_files[]', 'del_filename'])
})

test("an empty list sent as null leaves the caller's default in place", async () => {
  respond = answer({ result: true, data: { goods: null, units: [{ id: 'u', value: null }] } })
  const { goods = [], units } = await $qyHttp.requestGet({ url: '/mbapi/x' })
  expect([goods, units]).toEqual([[], [{ id: 'u', value: null }]])
})

test('null records are removed from lists, and lists of plain values stay as they are', async () => {
  const line = { id: 'a', codes: [null, 1, null], images: [null] }
  const data = { details: [null, line, null, { lines: [[null, { id: 'b' }]] }] }
  const closed = [{ ...line, images: [] }, { lines: [[{ id: 'b' }]] }]
  respond = answer({ result: true, data })
  expect(await $qyHttp.requestGet({ url: '/mbapi/x' })).toEqual({ details: closed })
  respond = answer({ result: true, data: data.details })
  expect(await $qyHttp.requestPost({ url: '/mbapi/x' })).toEqual(closed)
})

test('an upload through the shell carries the token in its address, even an empty one', () => {
  for (const loginFlag of ['T', '']) {
    store.SET_LOGINER({ loginFlag })
    $qyHttp.fileTransfer({ url: '/mbapi/upload', fileFullPath: 'file:///p.jpg' })
  }
  expect(fileTransfer.mock.calls.map(([{ postUrl }]) => postUrl)).toEqual([
    `http://${store.netAddressX}/mbapi/upload?loginFlag=T`,
    `http://${store.netAddressX}/mbapi/upload?loginFlag=`,
  ])
})

test('the address that the user typed decides scheme and context path', () => {
  const { netAddressX } = store
  secureHostList.push({ label: 'head office', address: 'example.com/vovad' })

  const origins = ['10.0.0.1:80', 'example.com/vovad', 'Example.com/vovad'].map((address) => {
    store.SETSTATE({ netAddressX: address })
    return getServerOrigin()
  })

  expect(origins).toEqual([
    'http://10.0.0.1:80',
    'https://example.com/vovad/cldpoint',
    'http://Example.com/vovad/cldpoint',
  ])
  secureHostList.pop()
  store.SETSTATE({ netAddressX })
})

test('a failure reaches the caller after the user has closed its alert', async () => {
  respond = answer('<html>', 502)
  const call = follow($qyHttp.requestGet({ url: '/mbapi/x' }))

  await shown('请求失败！')
  await vi.waitFor(() => expect(isLoading()).toBe(false))
  expect(call).toEqual({})
  press('confirm')
  await vi.waitFor(() => expect(call).toEqual({ failure: { code: 5000, message: '请求失败！' } }))
  await gone()
})

test('declining a question stops the call', async () => {
  respond = refuse({ errorCode: 'isToContinue4Tax', message: 'tax?' })
  const declined = follow($qyHttp.requestGet({ url: '/mbapi/x' }))
  await shown('tax?')
  press('cancel')
  await gone()

  const agreed = follow($qyHttp.requestGet({ url: '/mbapi/x' }))
  await shown('tax?')
  press('confirm')
  await vi.waitFor(() => expect(agreed.failure).toMatchObject({ errorCode: 'isToContinue4Tax' }))
  expect(declined.failure).toBeInstanceOf(Stopped)
  await gone()
})

test('several sign-in failures show one alert, which no other dialog replaces, and open the sign-in screen once', async () => {
  respond = (response, { url }) =>
    refuse(url?.includes('late') ? { message: 'late' } : { errorCode: '402' })(response)
  const calls = ['/mbapi/a', '/mbapi/b'].map((url) => follow($qyHttp.requestGet({ url })))
  await shown('登录超时，请重新登录！')
  calls.push(follow($qyHttp.requestGet({ url: '/mbapi/late' })))
  await vi.waitFor(() => expect(received).toHaveLength(3))
  await vi.waitFor(() => expect(isLoading()).toBe(false))

  await shown('登录超时，请重新登录！')
  expect(replace).not.toHaveBeenCalled()
  press('confirm')
  await gone()

  expect(replace.mock.calls).toEqual([['/login']])
  expect(jpushCleanAlias).toHaveBeenCalled()
  expect(calls.map(({ failure }) => (failure as Error).constructor)).toEqual([SignedOut, SignedOut, Stopped])
})

test('a call without central error messages rejects at once on a sign-in failure', async () => {
  respond = refuse({ errorCode: '402' })
  await expect($qyHttp.requestGet({ url: '/mbapi/x', autoErrorMsg: false })).rejects.toMatchObject({
    errorCode: '402',
  })
  expect(dialog()).toBeNull()
})

test('the loading indicator stays until the last request that asked for it has settled', async () => {
  const waiting: Record<string, ServerResponse> = {}
  respond = (response, { url = '' }) => (waiting[url] = response)
  store.SET_LOGINER({ loginFlag: '' })
  const [first, second, silent] = ['/1', '/2', '/3'].map((url) =>
    $qyHttp.requestGet({ url, loading: url !== '/3' }),
  )
  await vi.waitFor(() => expect(Object.keys(waiting)).toHaveLength(3))
  const settle = (url: string) => waiting[url] && answer({ result: true })(waiting[url])

  settle('/3')
  await silent
  settle('/1')
  await first
  expect(isLoading()).toBe(true)
  settle('/2')
  await second
  await vi.waitFor(() => expect(isLoading()).toBe(false))
})

test.each([
  ['requestGet', 1],
  ['requestPost', 1],
  ['requestFilePost', 1],
  ['requestReport', 30],
] as const)('%s without an answer fails after %i minutes', async (request, minutes) => {
  respond = () => {}
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const call = follow($qyHttp[request]({ url: '/mbapi/x', autoErrorMsg: false }))
  await vi.advanceTimersByTimeAsync(minutes * 60_000 - 1_000)
  expect(call).toEqual({})
  await vi.advanceTimersByTimeAsync(1_000)
  vi.useRealTimers()
  await vi.waitFor(() => expect(call.failure).toMatchObject({ code: 5000 }))
})

test('a long answer can take more than a minute, as long as it keeps arriving', async () => {
  let response: ServerResponse | undefined
  respond = (opened, { url }) =>
    url?.includes('long') ? (response = opened) : answer({ result: true })(opened)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const call = follow($qyHttp.requestGet({ url: '/mbapi/long', autoErrorMsg: false }))
  await vi.waitFor(() => expect(response).toBeDefined())
  for (const part of ['{"result": true, ', '"data": ', '{"id": "7"}}']) {
    response?.write(part)
    // Gives the part time to arrive.
    await $qyHttp.requestGet({ url: '/mbapi/short' })
    await vi.advanceTimersByTimeAsync(50_000)
  }
  response?.end()
  vi.useRealTimers()
  await vi.waitFor(() => expect(call).toEqual({ value: { id: '7' } }))
})

test('aborting a request stops the call and removes its loading indicator', async () => {
  respond = () => {}
  const page = new AbortController()
  const call = follow($qyHttp.requestReport({ url: '/mbapi/x', signal: page.signal }))
  await vi.waitFor(() => expect(isLoading()).toBe(true))
  page.abort()
  await vi.waitFor(() => expect(isLoading()).toBe(false))
  expect(call.failure).toBeInstanceOf(Stopped)
  expect(dialog()).toBeNull()
})
