import { beforeEach, expect, it, vi } from 'vitest'
import { store } from '@/core/state/store'
import { $qyHttp } from '@/server'
import { Stopped } from '@/ui/messages'
import type { BillLine } from '../lines'
import { sheet } from '@/ui/popups/choices'
import { isQrCode, joinCode, readCode } from './codes'

const messages = vi.hoisted(() => ({ showConfirm: vi.fn() }))
vi.mock('@/ui/messages', async (original) => ({ ...(await original<object>()), ...messages }))

interface Line extends BillLine {
  amount?: number
  batchCode?: string | null
}

const line = (fields: Partial<Line> = {}): Line => ({
  uuid: 'held',
  id: 'held',
  goodsDTO: { id: 'rice' },
  unitDTO: { id: 'bag' },
  amount: 3,
  ...fields,
})

beforeEach(() => {
  vi.restoreAllMocks()
  store.$reset()
  store.SET_STATE_LOCAL_JSON({ sysPointSize: 2 })
})

it('tells a bar code from a QR code by its length', () => {
  expect([24, 25].map((length) => isQrCode('1'.repeat(length)))).toEqual([false, true])
})

it('reports goods as lost, or asks the server again, only when the user agrees', async () => {
  const post = vi.spyOn($qyHttp, 'requestPost')
  const sent = () => post.mock.calls.map(([{ url, query }]) => query?.nextFlag ?? url.split('/').pop())
  const read = () => readCode<Line>('code', { shopId: 'shop', query: { billType: 30 } })
  const asks = (errorCode: string) => ({ errorCode, message: '?', storeBillDetailDTO: line({ amount: 1 }) })

  post
    .mockResolvedValueOnce(asks('101'))
    .mockResolvedValueOnce({ ...asks('101'), storeBillDetailDTO: line() })
  expect(await read()).toEqual(line())
  expect(sent()).toEqual([false, true])

  post.mockClear()
  post.mockResolvedValueOnce(asks('100')).mockResolvedValueOnce({})
  await expect(read()).rejects.toBeInstanceOf(Stopped)
  expect(sent()).toEqual([false, 'breakBills'])
  expect(post.mock.lastCall?.[0].data).toMatchObject({ shopDTO: { id: 'shop' }, detailAdd: [{ amount: 1 }] })

  post.mockClear()
  post.mockResolvedValueOnce(asks('100'))
  messages.showConfirm.mockRejectedValueOnce(new Stopped())
  await expect(read()).rejects.toBeInstanceOf(Stopped)
  expect(sent()).toEqual([false])
})

it('adds goods to the line of the same unit and batch, or replaces its amount, as the user chooses', async () => {
  async function join(held: Partial<Line>, scanned: Partial<Line>, choice = '累加数量') {
    const target = line(held)
    const done = joinCode([target], line({ amount: 2, ...scanned }), {
      amount: 'amount',
      missing: 'missing',
    })
    const chosen = sheet.actions.find(({ name }) => name === choice)
    if (chosen) sheet.answer(chosen)
    return done.then(
      () => [target.amount, target.batchCode, target.changeType],
      () => 'refused',
    )
  }

  expect(await join({}, { batchCode: 'B1' })).toEqual([5, 'B1', 'edit'])
  expect(await join({ batchCode: 'B1' }, { batchCode: 'B1' }, '覆盖数量')).toEqual([2, 'B1', 'edit'])
  expect(await join({ amount: 99999999 }, {})).toEqual([99999999, undefined, 'edit'])
  const refused: [Partial<Line>, Partial<Line>][] = [
    [{ batchCode: 'B1' }, { batchCode: 'B2' }],
    [{ batchCode: '' }, { batchCode: 'B2' }],
    [{}, { unitDTO: { id: 'box' } }],
    [{}, { goodsDTO: { id: 'oil' } }],
  ]
  for (const [held, scanned] of refused) expect(await join(held, scanned)).toBe('refused')
})

it('gives a line its content back if its new amount is refused', async () => {
  const held = line()
  const done = joinCode([held], line({ amount: 9, batchCode: 'B1' }), {
    amount: 'amount',
    follow() {
      throw new Stopped()
    },
  })
  sheet.answer(sheet.actions[0] ?? {})
  await expect(done).rejects.toBeInstanceOf(Stopped)
  expect(held).toEqual(line())
})
