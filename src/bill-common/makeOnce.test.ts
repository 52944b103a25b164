import { expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { SignedOut, Stopped, showConfirm } from '@/ui/messages'
import { makeOnce } from './makeOnce'

vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), showConfirm: vi.fn() }))

it('looks for the result of an earlier request that is still running, or was ended by an expired sign-in', async () => {
  let expire = (_stop: SignedOut) => {}
  const send = vi.fn(() => new Promise<string>((_made, fail) => (expire = fail)))
  const find = vi.fn(async () => 'made')
  const upload = () => makeOnce('picture', 'file', { send, find })

  const first = upload()
  await expect(upload()).resolves.toBe('made')
  expire(new SignedOut())
  await expect(first).rejects.toBeInstanceOf(SignedOut)
  await expect(upload()).resolves.toBe('made')
  expect(send).toHaveBeenCalledOnce()
})

it('counts nothing as sent if the look before it has ended the action', async () => {
  const look = vi.fn()
  const send = vi.fn().mockResolvedValue('made')
  const find = vi.fn()
  for (const [end, how] of [[new Stopped(), { find }] as const, [{ code: 5000 }, {}] as const]) {
    look.mockRejectedValueOnce(end)
    const issue = () => makeOnce('looked', {}, { look, send, ...how })
    await expect(issue()).rejects.toBe(end)
    await expect(issue()).resolves.toBe('made')
  }
  expect(find).not.toHaveBeenCalled()
  expect(showConfirm).not.toHaveBeenCalled()
})

it('asks before it repeats a request without a way to look for its result', async () => {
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

  // The next user of the same phone hears nothing about it.
  store.SET_LOGINER({ loginerId: 'other' })
  await expect(issue()).resolves.toBe('made')
  expect(showConfirm).toHaveBeenCalledOnce()

  store.SET_LOGINER({ loginerId: '' })
  vi.mocked(showConfirm).mockResolvedValueOnce()
  await expect(issue()).resolves.toBe('made')
  await expect(issue()).resolves.toBe('made')
  expect(showConfirm).toHaveBeenCalledTimes(2)
})
