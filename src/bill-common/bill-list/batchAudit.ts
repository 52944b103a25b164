import { $qyToast, showConfirm } from '@/ui/messages'
import { orderFrontFunc } from '@/ui/messages/orderActions'
import { answerOf } from '../answerOf'
import type { BatchAction, ListedBill } from './useBillList'

export interface BatchAudit {
  right: string
  /** Asked in place of the usual question. */
  question?: string
  send: (ids: string[]) => PromiseLike<{ message?: string }>
}

/** The batch audit of the cloud lists. The list is read again after a refusal too, and stays in batch mode. */
export const batchAudit = <Bill extends ListedBill>({
  right,
  question,
  send,
}: BatchAudit): BatchAction<Bill> => ({
  text: '批量审核',
  right,
  async run({ ticked, endSelecting, reload }) {
    const ids = ticked().map(({ id }) => id)
    if (question && ids.length) await showConfirm({ message: question })
    else await orderFrontFunc('checkMulity', ids)
    const { message } = await answerOf(send(ids)).catch((failure: unknown) => {
      void reload()
      throw failure
    })
    endSelecting()
    await reload()
    await $qyToast.success(message)
  },
})
