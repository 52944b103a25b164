import { expect, it } from 'vitest'
import { Stopped } from '@/ui/messages'
import { billIn, defineFamily } from './family'
import { pairOf } from './lines'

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

it('refuses an answer without a bill', () => {
  expect(billIn([{ id: '7' }])).toEqual({ id: '7' })
  for (const none of [[], null, undefined]) expect(() => billIn(none)).toThrow(Stopped)
})
