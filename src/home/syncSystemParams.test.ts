import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyHttp } from '@/server'
import { syncSystemParams } from './syncSystemParams'

it("takes over the server's parameters, and keeps the old ones if the server sends none", async () => {
  const systemParams = { sysPointSize: 3, sysMoneyPointSize: 2, sysShowCode: true }
  const answers = [{ systemParams: [systemParams] }, {}, { systemParams: [{ sysPointSize: null }] }]
  vi.spyOn($qyHttp, 'requestGet').mockImplementation(async () => answers.shift())
  for (const _ of [1, 2]) {
    await syncSystemParams()
    expect(store).toMatchObject({ sysPointSize: 3, sysMoneyPointSize: 2, systemParams })
  }
})
