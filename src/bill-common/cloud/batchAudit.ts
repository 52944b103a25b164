import { isLost } from '@/core/pure/envelope'
import { $qyToast, Stopped, showConfirm, runAction } from '@/ui/messages'
import { orderFrontFunc } from '@/ui/messages/orderActions'
import { callApi } from '@/server'
import type { BatchAction, ListedBill } from '../bill-list/useBillList'
import type { AnyCloudFamily } from './cloudFamily'

interface Audited {
  message?: string
}

export interface BatchAudit<Bill> {
  /** Asked in place of the usual question. */
  question?: string | ((ticked: Bill[]) => string)
  /** Sends the ids where more goes along with them. */
  send?: (ids: string[]) => Promise<Audited>
  /** When the list is read again, the bills that can still be audited stay ticked. */
  keepsTicks?: boolean
  /** After a refusal the list stays as it is; otherwise it is read again, as always when an answer was lost. */
  keepsList?: boolean
}

/** Audits the ticked bills. After a refusal the list stays in batch mode. */
export const batchAudit = <Bill extends ListedBill>(
  { operations }: AnyCloudFamily,
  {
    question,
    send = (ids) =>
      callApi<Audited>(`${operations}.checkMulity` as 'centerInside4cld.checkMulity', { data: { ...ids } }),
    keepsTicks,
    keepsList,
  }: BatchAudit<Bill> = {},
): BatchAction<Bill> => ({
  text: '批量审核',
  right: 'check',
  async run({ ticked, tick, lookAgain, endSelecting, reload }) {
    const bills = ticked()
    const ids = bills.map(({ id }) => id)
    const message = typeof question === 'function' ? question(bills) : question
    if (message && ids.length) await showConfirm({ message })
    else await orderFrontFunc('checkMulity', ids)
    await lookAgain()
    const answer = await send(ids).catch((failure: unknown) => {
      // Whoever takes back a choice that belongs to the audit has sent nothing.
      const isRead = !(failure instanceof Stopped) && (!keepsList || isLost(failure))
      if (isRead) void runAction(() => reload().then(() => keepsTicks && tick(ids)))
      throw failure
    })
    endSelecting()
    await reload()
    await $qyToast.success(answer.message)
  },
})
