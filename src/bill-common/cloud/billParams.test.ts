import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyHttp } from '@/server'
import { readBillParams } from './billParams'

it('takes a bill type without any parameters for one that has the defaults', async () => {
  store.ADD_SYSTEM_PARAMS_CLD({ state: { stockIn_unScanItemFlag: '2' } })
  vi.spyOn($qyHttp, 'requestGet').mockResolvedValue({})
  await readBillParams('stockInBill4cld', 'stockIn', ['unScanItemFlag'])
  expect(store.systemParamsCld.stockIn_unScanItemFlag).toBeUndefined()
})
