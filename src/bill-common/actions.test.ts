import { expect, it, vi } from 'vitest'
import { router } from '@/core/router'
import { $qyToast, Stopped } from '@/ui/messages'
import { audit, refuseFor, runSteps } from './actions'
import type { AnyBill } from './useBillEditor'

it('ends the action once the user has left its screen', async () => {
  const done: string[] = []
  const go = () => void (router.currentRoute.value = { ...router.currentRoute.value })
  const bill = { followRefusal() {} } as object as AnyBill
  const action = runSteps(bill, [() => done.push('saved'), go, () => done.push('deleted')])
  await expect(action).rejects.toBeInstanceOf(Stopped)
  expect(done).toEqual(['saved'])
})

it('demands header fields only while they can be given', () => {
  vi.spyOn($qyToast, 'top').mockResolvedValue()
  const needMemo = refuseFor<{ memo?: string }>([{ applies: ({ memo }) => !memo, message: '请填写备注!' }])
  const check = (isOpen: boolean) => () => needMemo({ header: {}, family: { isEditable: () => isOpen } }, {})
  expect(check(true)).toThrow(Stopped)
  expect(check(false)).not.toThrow()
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
