import { expect, it, vi } from 'vitest'
import { billFamilies } from '@/core/pure/billFamilies'
import { router } from '@/core/router'
import { $qyToast, Stopped } from '@/ui/messages'
import { audit, refuseWhileOpen, runSteps } from './actions'
import { defineFamily } from './family'
import type { BillLine } from './lines'
import type { AnyBill } from './useBillEditor'

it('ends the action once the user has left its screen', async () => {
  const done: string[] = []
  const go = () => void (router.currentRoute.value = { ...router.currentRoute.value })
  const bill = { followRefusal() {} } as object as AnyBill
  const action = runSteps(bill, [() => done.push('saved'), go, () => done.push('deleted')])
  await expect(action).rejects.toBeInstanceOf(Stopped)
  expect(done).toEqual(['saved'])
})

it('demands header fields while somebody can give them, even from users who may not', () => {
  vi.spyOn($qyToast, 'top').mockResolvedValue()
  interface Header {
    id: string
    isAudited: boolean
    memo?: string
  }
  const family = defineFamily<Header, BillLine>({
    ...billFamilies.carBill,
    read: () => Promise.reject(new Error('unread')),
    isStorable: ({ isAudited }) => !isAudited,
  })
  const needMemo = refuseWhileOpen<Header>([{ applies: ({ memo }) => !memo, message: '请填写备注!' }])
  const check = (isAudited: boolean) => () => needMemo({ header: { id: '1', isAudited }, family }, {})
  expect(family.can('save')).toBe(false)
  expect(check(false)).toThrow(Stopped)
  expect(check(true)).not.toThrow()
})

it("sends the user's consent with one audit only", async () => {
  const bill = {
    id: 'A',
    send: (request: (content: object) => unknown) => request({ memo: 'm' }),
  }
  const request = vi.fn()
  const answers = ['isToContinue', 'isToContinue4Tax', undefined, '1']
  request.mockImplementation(() => {
    const errorCode = answers.shift()
    return errorCode ? Promise.reject({ errorCode }) : Promise.resolve()
  })
  const step = audit(request, {
    isToContinue: { hasNoticed: true },
    isToContinue4Tax: { toContinue4Tax: '1' },
  })

  await step(bill as object as AnyBill, {})
  await expect(step(bill as object as AnyBill, {})).rejects.toEqual({ errorCode: '1' })
  expect(request.mock.calls.map(([, content]) => content)).toEqual([
    { memo: 'm' },
    { memo: 'm', hasNoticed: true },
    { memo: 'm', hasNoticed: true, toContinue4Tax: '1' },
    { memo: 'm' },
  ])
})
