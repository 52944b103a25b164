import { isLost, refusalOf } from '@/core/pure/envelope'
import { $qyToast, markShown, showAlert, showConfirm } from '@/ui/messages'
import { ask, reload, say, send, type Request, type Step } from '../actions'
import type { BatchAction, ListedBill } from '../bill-list/useBillList'
import type { BillLine } from '../lines'
import { refuseEmpty } from './j4Actions'
import type { J4Family } from './j4Family'
import type { J4Header } from './j4Header'

// Some audits are sent with `otherCheck` 1, which lets the server answer with a warning. If the user wants to
// go on, the audit is sent again with 0; this applies to that audit alone. All failures are shown here, so
// families name "editAndCheck" and "batchCheck" as `untold`.

type Tell = (message: string, failure?: unknown) => unknown

interface Reactions {
  /** Runs when the server refuses the audit. */
  refused: Tell
  failed: Tell
  failedAgain: Tell
  /** Sends an audit that failed for any other reason once more, unchanged. */
  triesAgain?: boolean
  /** Runs after the user has agreed to a warning, and may end the audit: others may have changed the bills meanwhile. */
  agreed?: () => Promise<void>
}

/** Shows a failure, marks it as shown, and passes it on. */
const toldBy = async (tell: Tell, failure: unknown): Promise<never> => {
  const refusal = refusalOf(failure)
  await tell(refusal.message ?? '', failure)
  markShown(refusal)
  throw failure
}

async function auditOverWarnings(
  audit: (consent: { otherCheck: 0 | 1 }) => Promise<unknown>,
  { refused, failed, failedAgain, triesAgain, agreed }: Reactions,
): Promise<void> {
  let otherCheck: 0 | 1 = 1
  try {
    await audit({ otherCheck })
    return
  } catch (failure) {
    const { errorCode, message = '' } = refusalOf(failure)
    if (errorCode === 'otherCheck') {
      await showConfirm({ message: `${message}，继续审核吗？` })
      await agreed?.()
      otherCheck = 0
    } else if (errorCode === '1' || !triesAgain) {
      await toldBy(errorCode === '1' ? refused : failed, failure)
    }
  }
  try {
    await audit({ otherCheck })
  } catch (failure) {
    await toldBy(failedAgain, failure)
  }
}

const alert: Tell = (message) => showAlert({ message })

/** Shows the message, and reads the bills again meanwhile. */
const alertAndRead =
  (read: () => Promise<unknown>): Tell =>
  (message) =>
    Promise.all([alert(message), read()])

/** Audits the open bill, in place of the usual step. After a refusal, the user's input stays. */
export const auditWarned =
  (request: Request): Step =>
  (bill, run) =>
    auditOverWarnings(
      async (consent) => {
        await send((id, content) => request(id, { ...content, ...consent }))(bill, run)
      },
      { refused: alert, failed: (message) => $qyToast.fail(message), failedAgain: alert },
    )

/** The steps of an audit button whose server may warn. */
export const warnedAuditSteps = (request: Request): Step[] => [
  ask('确定要审核该单据吗?'),
  refuseEmpty,
  auditWarned(request),
  reload,
  say('审核成功'),
]

/** Audits the ticked bills. `asksInQuery`: sends `otherCheck` in the query, and only the ids in the body. */
export const auditTickedWarned = <Listed extends ListedBill>(
  { requests }: { requests: Pick<J4Family<J4Header, BillLine>['requests'], 'batch'> },
  { triesAgain, asksInQuery }: Pick<Reactions, 'triesAgain'> & { asksInQuery?: boolean } = {},
): BatchAction<Listed> => ({
  text: '批量审核',
  right: 'check',
  async run({ ticked, lookAgain, reload: readAgain }) {
    const billIds = ticked().map(({ id }) => id)
    if (!billIds.length) return
    await showConfirm({ message: '确定要审核所选单据?' })
    await lookAgain()
    const tellAndRead = alertAndRead(readAgain)
    const audit = (consent: object) =>
      asksInQuery
        ? requests.batch('batchCheck', billIds, consent)
        : requests.batch('batchCheck', { billIds, ...consent })
    await auditOverWarnings(audit, {
      refused: tellAndRead,
      // A lost answer may have been a success, so the bills are read again.
      failed: (message, failure) => (isLost(failure) ? tellAndRead : alert)(message),
      failedAgain: tellAndRead,
      triesAgain,
      agreed: lookAgain,
    })
    await readAgain()
    await $qyToast.success('审核成功')
  },
})
