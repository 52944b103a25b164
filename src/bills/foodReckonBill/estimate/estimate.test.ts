import { expect, it, vi } from 'vitest'
import { $qyHttp } from '@/server'
import { findEstimate, sumOf } from './estimate'

it("shows goods that aren't needed on any day", async () => {
  vi.spyOn($qyHttp, 'requestGet').mockResolvedValue({ foodDTOData: [{ goods: { id: 'g' }, details: null }] })
  const [line] = await findEstimate('b')
  expect(line && sumOf(line.raw, 'goodsCount')).toBe(0)
})
