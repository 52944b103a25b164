import { expect, test, vi } from 'vitest'
import { showConfirm } from '@/ui/messages'
import { issueOnce } from './quickIssue'

vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), showConfirm: vi.fn() }))

const order = { detailIds: ['rice'], departmentId: 'kitchen' }
const billOf = (receiveState: number | undefined, rice?: number, salt?: number) => ({
  receiveState,
  details: [
    { uuid: '1', id: 'rice', receiveState: rice },
    { uuid: '2', id: 'salt', receiveState: salt },
  ],
})

test.each([
  ['sends it again if a colleague has issued other goods', billOf(0, 0, 0), billOf(1, 0, 2), 2, 0],
  ['takes it as done if its goods are issued', billOf(0, 0, 0), billOf(1, 2, 0), 1, 0],
  ['asks if its goods were partly issued before', billOf(1, 1, 0), billOf(1, 1, 0), 2, 1],
  ['asks if the server tells nothing about the goods', billOf(undefined), billOf(undefined), 2, 1],
])('after a lost answer, %s', async (what, before, now, sent, asked) => {
  vi.mocked(showConfirm).mockReset()
  const bill = {
    id: what,
    lines: before.details,
    lookAgain: async () => {},
    family: { read: async () => now },
  }
  const lost = { code: 5000 }
  const send = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue({ message: '领用成功' })
  await expect(issueOnce(bill, order, send)).rejects.toBe(lost)
  await expect(issueOnce(bill, order, send)).resolves.toEqual({ message: '领用成功' })
  expect(send).toHaveBeenCalledTimes(sent)
  expect(showConfirm).toHaveBeenCalledTimes(asked)
})
