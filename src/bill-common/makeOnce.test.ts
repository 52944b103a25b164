import { expect, it, vi } from 'vitest'
import { Stopped, showConfirm } from '@/ui/messages'
import { makeOnce } from './makeOnce'

vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), showConfirm: vi.fn() }))

it('asks before it sends again what nobody can look for', async () => {
  const lost = { code: 5000 }
  const refused = { errorCode: '405' }
  const send = vi.fn().mockRejectedValueOnce(refused).mockRejectedValueOnce(lost).mockResolvedValue('made')
  const issue = () => makeOnce('issue', {}, { send })

  await expect(issue()).rejects.toBe(refused)
  await expect(issue()).rejects.toBe(lost)
  expect(showConfirm).not.toHaveBeenCalled()

  vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped())
  await expect(issue()).rejects.toBeInstanceOf(Stopped)
  expect(send).toHaveBeenCalledTimes(2)
  vi.mocked(showConfirm).mockResolvedValueOnce()
  await expect(issue()).resolves.toBe('made')
  await expect(issue()).resolves.toBe('made')
  expect(showConfirm).toHaveBeenCalledTimes(2)
})
