import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyHttp } from '@/server'
import { readBillParams } from './billParams'

it('forgets the old parameters of a bill type when the server sends none', async () => {
  store.ADD_SYSTEM_PARAMS_CLD({ state: { stockIn_unScanItemFlag: '2' } })
  vi.spyOn($qyHttp, 'requestGet').mockResolvedValue({})
  await readBillParams('stockInBill4cld', 'stockIn', ['unScanItemFlag'])
  expect(store.systemParamsCld.stockIn_unScanItemFlag).toBeUndefined()
})
