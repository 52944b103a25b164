import type { ErrorRecord } from '@/core/pure/envelope'
import { store } from '@/core/state/store'
import {
  askTo,
  audit,
  reload,
  runSteps,
  sayAnswer,
  type ActionRow,
  type Request,
  type Step,
} from '@/bill-common/actions'
import { needAddedAmounts } from '@/bill-common/cloud/appendedLines'
import { chooseDateReset, chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import { cloudActions, taxAgreements } from '@/bill-common/cloud/cloudActions'
import { isAt } from '@/bill-common/cloud/cloudBill'
import { callApi } from '@/server'
import { showConfirm } from '@/ui/messages'
import { stockInBill4cld, type Bill } from './family'
import { unscannedRule } from './params'

const usual = cloudActions(stockInBill4cld, { checks: [needAddedAmounts] })
export const { leaving } = usual

/** Audits the bill, with the user's choice for lines that were not scanned. The bill doesn't keep the choice. */
const auditScanned =
  (request: Request): Step<Bill> =>
  async (bill, run) => {
    const hasUnscanned = bill.lines.some(({ scanFlag }) => scanFlag !== 1)
    const unScanItemFlag = await chooseUnscanned(unscannedRule(), hasUnscanned)
    const chosen: Request = (id, content) => request(id, { ...content, unScanItemFlag })
    await runSteps(bill, [audit(chosen, taxAgreements)], run)
  }

const auditBy = (request: Request, ...before: Step<Bill>[]): Step<Bill>[] => [
  askTo('check'),
  usual.linesOrDelete,
  ...before,
  auditScanned(request),
  reload,
  sayAnswer,
]

const plainAudit = auditBy(stockInBill4cld.requests.audit, usual.saveStep)

/** The audit that can reset the business date. It asks about the tax a second time. */
const datedAudit = (resetFlag: number) =>
  auditBy(
    (id, data) =>
      callApi('stockInBill4cld.checkOrderByBusinessDate', id, resetFlag, { data }).catch(
        async (failure: ErrorRecord) => {
          if (failure.errorCode === 'isToContinue4Tax') await showConfirm({ message: failure.message ?? '' })
          throw failure
        },
      ),
    needAddedAmounts,
    usual.saveStep,
    reload,
  )

const chooseAudit: Step<Bill> = async (bill, run) => {
  const reset = await chooseDateReset(store.systemParamsCld.stockIn_resetBusDate)
  await runSteps(bill, reset === undefined ? plainAudit : datedAudit(reset), run)
}

export const actions: ActionRow<Bill>[] = [
  usual.remove,
  { text: '复制', type: 'primary', right: 'copy', steps: usual.copySteps },
  usual.giveBack,
  { ...usual.unaudit, shown: (header) => !stockInBill4cld.isBeingWeighed(header) && isAt('checked')(header) },
  usual.unRecheck,
  { ...usual.audit, steps: [chooseAudit] },
  usual.submit,
  usual.save,
  usual.recheck,
]
