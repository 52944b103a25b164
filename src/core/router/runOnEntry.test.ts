import { expect, it, vi } from 'vitest'
import { SignedOut } from '@/ui/messages'
import { runOnEntry } from './runOnEntry'

let signInAgain = () => {}
vi.mock('./router', () => ({ onReturn: (done: () => void) => (signInAgain = done) }))
vi.spyOn(console, 'error').mockReturnValue()

it.each([
  ['repeats an action that the expired sign-in has cut off', new SignedOut(), 2],
  ['leaves what the user has filled in since a failed action', { code: 5000 }, 1],
])('%s', async (_what, failure, times) => {
  const action = vi.fn().mockRejectedValueOnce(failure)
  runOnEntry(action)
  await vi.waitFor(() => expect(action).toHaveBeenCalledOnce())
  await Promise.resolve()
  signInAgain()
  expect(action).toHaveBeenCalledTimes(times)
})
