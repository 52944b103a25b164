import { expect, it, vi } from 'vitest'
import { showAlert } from '@/ui/messages'
import { billIn, defineFamily } from './family'
import { pairOf } from './lines'

vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), showAlert: vi.fn() }))

it('sorts lines by receiving warehouse, then by sending one', async () => {
  const family = defineFamily({
    list: 'carBill',
    details: 'carBillDetails',
    title: '加工单',
    rights: 'carBill',
    isEditable: () => true,
    houseOf: ({ uuid: [out, into] }) => pairOf({ id: out }, { id: into }),
    read: () => Promise.resolve({ details: ['bx1', 'ay', 'ax', 'bx2', 'by'].map((uuid) => ({ uuid })) }),
  })
  const bill = await family.read('')
  expect(bill.details?.map(({ uuid }) => uuid)).toEqual(['bx1', 'bx2', 'ax', 'by', 'ay'])
})

it('fails for an answer without a bill as if the server had refused it', async () => {
  await expect(billIn([{ id: '7' }])).resolves.toEqual({ id: '7' })
  const refusal = { message: '单据不存在或已被删除' }
  for (const none of [[], null, undefined]) {
    await expect(billIn(none, { autoErrorMsg: false })).rejects.toEqual(refusal)
  }
  vi.mocked(showAlert).mockResolvedValueOnce()
  await expect(billIn([])).rejects.toEqual(refusal)
  expect(showAlert).toHaveBeenCalledExactlyOnceWith(refusal)
})
