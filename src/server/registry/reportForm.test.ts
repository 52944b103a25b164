import { beforeEach, expect, test, vi } from 'vitest'
import { store } from '@/core/state/store'
import { reportForm } from './reportForm'

const { requestGet, requestReport } = vi.hoisted(() => ({ requestGet: vi.fn(), requestReport: vi.fn() }))
vi.mock('../http', () => ({ $qyHttp: { requestGet, requestReport } }))

const user = '/mbapi/accounts/S/users/U'

beforeEach(() => {
  vi.clearAllMocks()
  store.SETSTATE({ netAddressX: 'scm.example.com' })
  store.SET_LOGINER({ loginerShopId: 'S', loginerId: 'U' })
})

test('sends at once and answers with the one field', async () => {
  requestGet.mockResolvedValue({ shops: [{ id: 1 }] })
  expect(await reportForm.getShop({ m: 'mine', start: 0 })).toEqual([{ id: 1 }])
  expect(requestGet).toHaveBeenCalledWith({
    url: `${user}/shops`,
    data: { m: 'getShopListByHouseAndShopArea', start: 0 },
  })
})

test("reads a report's rows from the field that the report names", async () => {
  requestReport.mockResolvedValue({ rows: [1] })
  expect(await reportForm.getReportData({ a: 1 }, 'kc010', 'rows')).toEqual([1])
  expect(await reportForm.getReportData({}, 'kc010', 'others')).toBeUndefined()
  expect(requestReport).toHaveBeenCalledWith({ url: `${user}/report/kc010`, data: { a: 1 } })
})

test('a failure, shown already, reaches only who waits for it', async () => {
  const failure = { errorCode: '1', message: 'M' }
  requestReport.mockRejectedValue(failure)
  const goesOn = vi.fn()
  const awaited = async () => {
    await reportForm.get4CldReportData({}, 'R')
  }
  awaited().then(goesOn, goesOn)

  const fails = vi.fn()
  await reportForm.get4CldReportData({}, 'R').then(goesOn).catch(fails)
  expect(fails).toHaveBeenCalledExactlyOnceWith(failure)
  expect(requestReport).toHaveBeenCalledTimes(2)
  await new Promise((resolve) => setTimeout(resolve))
  expect(goesOn).not.toHaveBeenCalled()
})

test('completes the addresses of pictures', async () => {
  requestGet.mockResolvedValue({ goodsImage: [{ imagUrl: 'a.jpg' }, { imagUrl: 'https://x/b.jpg' }] })
  expect(await reportForm.getGoodsImagesList('G')).toEqual([
    'http://scm.example.com/fileUpload/img_goods/a.jpg',
    'https://x/b.jpg',
  ])
})
