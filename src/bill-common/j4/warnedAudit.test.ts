import { beforeEach, expect, it, vi } from 'vitest'
import { transportFailure } from '@/core/pure/envelope'
import * as messages from '@/ui/messages'
import { auditTickedWarned } from './warnedAudit'

vi.mock('@/ui/messages', async (original) => ({
  ...(await original<typeof messages>()),
  showAlert: vi.fn(),
  showConfirm: vi.fn(),
}))

const warning = { errorCode: 'otherCheck', message: '库存不足' }

beforeEach(() => {
  for (const show of [messages.showAlert, messages.showConfirm])
    vi.mocked(show).mockReset().mockResolvedValue()
  vi.spyOn(messages.$qyToast, 'success').mockReset().mockResolvedValue()
})

it.each<
  [
    string,
    (object | undefined)[],
    { consents: number[]; alert?: string; reads: number; triesAgain?: boolean },
  ]
>([
  ['succeeds', [undefined], { consents: [1], reads: 1 }],
  ['goes on over a warning', [warning, undefined], { consents: [1, 0], reads: 1 }],
  ['is refused', [{ errorCode: '1', message: '已审核' }], { consents: [1], alert: '已审核', reads: 1 }],
  ['fails', [{ errorCode: '405', message: '处理中' }], { consents: [1], alert: '处理中', reads: 0 }],
  ['gets no answer', [transportFailure()], { consents: [1], alert: '请求失败！', reads: 1 }],
  ['is tried again', [{ errorCode: '405' }, undefined], { consents: [1, 1], reads: 1, triesAgain: true }],
  ['is warned of twice', [warning, warning], { consents: [1, 0], alert: '库存不足', reads: 1 }],
])(
  'tells and reads what it must when an audit %s',
  async (_name, answers, { consents, alert, reads, triesAgain }) => {
    const batch = vi.fn((_m: string, _data: unknown) => {
      const failure = answers.shift()
      return failure ? Promise.reject(failure) : Promise.resolve({})
    })
    const reload = vi.fn()
    const lookAgain = () => Promise.resolve()
    const list = { ticked: () => [{ id: 'A' }], tick: vi.fn(), lookAgain, reload, endSelecting: vi.fn() }
    await Promise.resolve(auditTickedWarned({ requests: { batch } }, { triesAgain }).run(list)).catch(
      () => undefined,
    )

    expect(batch.mock.calls.map(([, data]) => data)).toEqual(
      consents.map((otherCheck) => ({ billIds: ['A'], otherCheck })),
    )
    expect(vi.mocked(messages.showAlert).mock.calls).toEqual(alert ? [[{ message: alert }]] : [])
    expect(reload).toHaveBeenCalledTimes(reads)
    expect(messages.$qyToast.success).toHaveBeenCalledTimes(alert ? 0 : 1)
  },
)
