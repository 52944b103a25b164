import { isLost, refusalOf } from '@/core/pure/envelope'
import { $qyToast, markShown, showAlert, showConfirm } from '@/ui/messages'
import { ask, reload, say, send, type Request, type Step } from '../actions'
import type { BatchAction, ListedBill } from '../bill-list/useBillList'
import type { BillLine } from '../lines'
import { refuseEmpty } from './j4Actions'
import type { J4Family } from './j4Family'
import type { J4Header } from './j4Header'

// Some audits are sent with `otherCheck` 1: the server may then warn, and audits with 0 when the user wants to
// go on. That holds for one audit, and the next one asks again. All failures are shown here, so that a family
// names "editAndCheck" and "batchCheck" as `untold`.

type Tell = (message: string, failure?: unknown) => unknown

interface Reactions {
  /** The server refuses the audit. */
  refused: Tell
  failed: Tell
  failedAgain: Tell
  /** An audit that fails in another way is sent once more as it was. */
  triesAgain?: boolean
}

/** The failures of these audits are told here. */
const toldBy = async (tell: Tell, failure: unknown): Promise<never> => {
  const refusal = refusalOf(failure)
  await tell(refusal.message ?? '', failure)
  markShown(refusal)
  throw failure
}

async function auditOverWarnings(
  audit: (consent: { otherCheck: 0 | 1 }) => Promise<unknown>,
  { refused, failed, failedAgain, triesAgain }: Reactions,
): Promise<void> {
  let otherCheck: 0 | 1 = 1
  try {
    await audit({ otherCheck })
    return
  } catch (failure) {
    const { errorCode, message = '' } = refusalOf(failure)
    if (errorCode === 'otherCheck') {
      await showConfirm({ message: `${message}，继续审核吗？` })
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

/** What has become of the bills is read while the user reads why. */
const alertAndRead =
  (read: () => Promise<unknown>): Tell =>
  (message) =>
    Promise.all([alert(message), read()])

/** Audits the open bill, in the place of the usual step. A refusal leaves what was typed. */
export const auditWarned =
  (request: Request): Step =>
  (bill, run) =>
    auditOverWarnings(
      async (consent) => {
        await send((id, content) => request(id, { ...content, ...consent }))(bill, run)
      },
      { refused: alert, failed: (message) => $qyToast.fail(message), failedAgain: alert },
    )

/** What the button of such a family does. */
export const warnedAuditSteps = (request: Request): Step[] => [
  ask('确定要审核该单据吗?'),
  refuseEmpty,
  auditWarned(request),
  reload,
  say('审核成功'),
]

/** Audits the ticked bills. `asksInQuery`: `otherCheck` travels there, and the ids alone in the body. */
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
      // Nobody knows whether a lost answer was a success.
      failed: (message, failure) => (isLost(failure) ? tellAndRead : alert)(message),
      failedAgain: tellAndRead,
      triesAgain,
    })
    await readAgain()
    await $qyToast.success('审核成功')
  },
})
