/*
 * Runs report requests through `callApi` with the sending functions replaced, so both the request
 * sent and the value returned can be checked.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { store } from '@/core/state/store'
import { callApi } from '../api'

/**
 * `vi.mock` runs before the imports, so the functions that its factory uses must be created in
 * `vi.hoisted`.
 */
const { requestGet, requestReport } = vi.hoisted(() => ({ requestGet: vi.fn(), requestReport: vi.fn() }))
vi.mock('../http', () => ({ $qyHttp: { requestGet, requestReport } }))

const user = '/mbapi/accounts/S/users/U'

// Clearing the recorded calls lets each test count from its own first call.
beforeEach(() => {
  vi.clearAllMocks()
  store.SETSTATE({ netAddressX: 'scm.example.com' })
  store.SET_LOGINER({ loginerShopId: 'S', loginerId: 'U' })
})

test('sends at once and returns the one field', async () => {
  requestGet.mockResolvedValue({ shops: [{ id: 1 }] })
  expect(await callApi('reportForm.getShop', { m: 'mine', start: 0 })).toEqual([{ id: 1 }])
  // The caller's `m` loses to the fixed one, while `start` passes through.
  expect(requestGet.mock.calls).toMatchObject([
    [{ url: `${user}/shops`, data: { m: 'getShopListByHouseAndShopArea', start: 0 } }],
  ])
})

test("reads a report's rows from the field that the report names", async () => {
  requestReport.mockResolvedValue({ rows: [1] })
  expect(await callApi('reportForm.getReportData', { a: 1 }, 'kc010', 'rows')).toEqual([1])
  // A field that the response lacks gives undefined, not an error.
  expect(await callApi('reportForm.getReportData', {}, 'kc010', 'others')).toBeUndefined()
  expect(requestReport.mock.calls[0]).toMatchObject([{ url: `${user}/report/kc010`, data: { a: 1 } }])
})

// Covers both cases: a bare file name gets the host and folder, a full address stays as it is.
test('completes the addresses of pictures', async () => {
  requestGet.mockResolvedValue({ goodsImage: [{ imagUrl: 'a.jpg' }, { imagUrl: 'https://x/b.jpg' }] })
  expect(await callApi('reportForm.getGoodsImagesList', 'G')).toEqual([
    'http://scm.example.com/fileUpload/img_goods/a.jpg',
    'https://x/b.jpg',
  ])
})
