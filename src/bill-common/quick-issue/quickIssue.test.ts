import { expect, test, vi } from 'vitest'
import { showConfirm, Stopped } from '@/ui/messages'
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

const [isOwn, again] = ['所选品项已有领用，是刚才提交的吗?', '上次领用可能已经成功，确定要再次领用吗？']

test.each([
  ['sends it again if a colleague has issued other goods', billOf(0, 0, 0), billOf(1, 0, 2), undefined],
  ['asks if a colleague may have issued its goods', billOf(0, 0, 0), billOf(1, 2, 0), isOwn],
  ['asks if its goods had been issued before, too', billOf(1, 2, 0), billOf(1, 2, 0), again],
  ['asks if the server tells nothing about the goods', billOf(undefined), billOf(undefined), again],
])('after a lost answer to an issue, %s', async (id, { details: lines }, stored, question) => {
  vi.mocked(showConfirm).mockReset()
  const bill = { id, lines, lookAgain: async () => {}, family: { read: async () => stored } }
  const lost = { code: 5000 }
  const send = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue({ message: 'issued' })
  await expect(issueOnce(bill, order, send)).rejects.toBe(lost)
  if (question) {
    vi.mocked(showConfirm).mockRejectedValueOnce(new Stopped(true))
    await expect(issueOnce(bill, order, send)).rejects.toBeInstanceOf(Stopped)
    expect(showConfirm).toHaveBeenCalledWith({ message: question })
    expect(send).toHaveBeenCalledOnce()
  } else {
    await expect(issueOnce(bill, order, send)).resolves.toEqual({ message: 'issued' })
    expect(showConfirm).not.toHaveBeenCalled()
  }
})

test('issues other goods after a lost answer without a question, and asks when the first come again', async () => {
  vi.mocked(showConfirm).mockReset()
  const stored = billOf(undefined)
  const bill = {
    id: 'two',
    lines: stored.details,
    lookAgain: async () => {},
    family: { read: async () => stored },
  }
  const lost = { code: 5000 }
  const send = vi.fn().mockRejectedValueOnce(lost).mockResolvedValue({ message: 'issued' })
  await expect(issueOnce(bill, order, send)).rejects.toBe(lost)
  await issueOnce(bill, { ...order, detailIds: ['salt'] }, send)
  expect(send.mock.lastCall?.[0]).toMatchObject({ detailIds: ['salt'] })
  expect(showConfirm).not.toHaveBeenCalled()
  await issueOnce(bill, order, send)
  expect(showConfirm).toHaveBeenCalledWith({ message: again })
})
