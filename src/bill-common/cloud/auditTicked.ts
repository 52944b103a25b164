import { isLost } from '@/core/pure/envelope'
import { $qyToast, Stopped, showConfirm, runAction } from '@/ui/messages'
import { orderFrontFunc } from '@/bill-common/orderActions'
import { callApi } from '@/server'
import type { BatchAction, ListedBill } from '../bill-list/useBillList'
import type { AnyCloudFamily } from './cloudFamily'

interface Audited {
  message?: string
}

type SendAudit = (ids: string[]) => Promise<Audited>

interface BatchAudit<Bill> {
  /** Replaces the usual question. */
  question?: string | ((ticked: Bill[]) => string)
  /** Asks for the choices that the audit needs, and returns its request with them. */
  prepare?: () => SendAudit | Promise<SendAudit>
  /** After the list was read again, bills that can still be audited stay ticked. */
  keepsTicks?: boolean
  /** Leaves the list as it is after a refusal, instead of reading it again. After a lost answer it is always read. */
  keepsList?: boolean
}

/** The batch action that audits the ticked bills. After a refusal the list stays in batch mode. */
export const auditTicked = <Bill extends ListedBill>(
  { operations }: AnyCloudFamily,
  {
    question,
    prepare = () => (ids) =>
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
    const send = await prepare()
    // Comes after all questions: others may change the bills while the user thinks.
    await lookAgain()
    const answer = await send(ids).catch((failure: unknown) => {
      // Nothing was sent if the user has declined a question of the audit.
      const isRead = !(failure instanceof Stopped) && (!keepsList || isLost(failure))
      if (isRead) void runAction(() => reload().then(() => keepsTicks && tick(ids)))
      throw failure
    })
    endSelecting()
    await reload()
    await $qyToast.success(answer.message)
  },
})
