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
import { chooseDateReset } from '@/bill-common/cloud/auditChoices'
import { cloudActions, taxAgreements } from '@/bill-common/cloud/cloudActions'
import { callApi } from '@/server'
import { unifyReturnBill4cld, type Bill } from './family'

const usual = cloudActions(unifyReturnBill4cld, { checks: [needAddedAmounts] })
export const { leaving } = usual

const auditBy = (request: Request, ...before: Step<Bill>[]): Step<Bill>[] => [
  askTo('check'),
  usual.linesOrDelete,
  ...before,
  audit(request, taxAgreements),
  reload,
  sayAnswer,
]

/** The audit that can reset the business date. The bill is saved and read again before it. */
const datedAudit = (resetFlag: number) =>
  auditBy(
    (id, data) => callApi('unifyReturnBill4cld.checkOrderByBusinessDate', id, resetFlag, { data }),
    needAddedAmounts,
    usual.saveStep,
    reload,
  )

const chooseAudit: Step<Bill> = async (bill, run) => {
  const reset = await chooseDateReset(store.systemParamsCld.unifyReturn_resetBusDate)
  const steps =
    reset === undefined ? auditBy(unifyReturnBill4cld.requests.audit, usual.saveStep) : datedAudit(reset)
  await runSteps(bill, steps, run)
}

export const actions: ActionRow<Bill>[] = [
  usual.remove,
  usual.giveBack,
  usual.unaudit,
  usual.unRecheck,
  { ...usual.audit, steps: [chooseAudit] },
  usual.submit,
  usual.save,
  usual.recheck,
]
