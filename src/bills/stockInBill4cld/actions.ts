import { readNumber } from '@/core/pure/numbers'
import type { ErrorRecord } from '@/core/pure/envelope'
import { store } from '@/core/state/store'
import {
  askTo,
  audit,
  catchUp,
  reload,
  runSteps,
  sayAnswer,
  type ActionRow,
  type Refusal,
  type Request,
  type Step,
} from '@/bill-common/actions'
import { answerOf } from '@/bill-common/answerOf'
import { chooseDateReset, chooseUnscanned } from '@/bill-common/cloud/auditChoices'
import { cloudActions } from '@/bill-common/cloud/cloudActions'
import { isAt } from '@/bill-common/cloud/cloudBill'
import { liveLines } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { $qyApi } from '@/server'
import { showConfirm } from '@/ui/messages'
import { centreIn, type CentreInBill, type CentreInHeader, type CentreInLine } from './family'
import { unscannedRule } from './params'

/** What the header needs before lines are added. */
export const headerReasons = (dateToast: Refusal<CentreInHeader>['toast']): Refusal<CentreInHeader>[] => [
  { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!', toast: dateToast },
  { applies: ({ rdcDTO }) => !rdcDTO?.id, message: '请先选择配送中心!' },
  { applies: ({ supplierDTO }) => !supplierDTO?.id, message: '请先选择供货商!' },
]

/** A line that was added to a bill from elsewhere, and still lacks its amount. */
export const findUnfilled = (lines: readonly CentreInLine[]) =>
  liveLines(lines).find(
    ({ entryFlag, busUnitInAmount }) => Number(entryFlag) === 3 && readNumber(busUnitInAmount) === 0,
  )

const checkAppended: Step<CentreInBill> = ({ lines }) => {
  const empty = findUnfilled(lines)
  if (empty) refuse(`[${empty.goodsDTO?.name}]:请输入大于0的数`, 'fail')
}

const usual = cloudActions(centreIn, { checks: [checkAppended] })
export const { leaving } = usual

const settleUnscanned: Step<CentreInBill> = async (bill) => {
  const hasUnscanned = bill.lines.some(({ scanFlag }) => scanFlag !== 1)
  bill.header.unScanItemFlag = await chooseUnscanned(unscannedRule(), hasUnscanned)
}

const auditBy = (request: Request, ...before: Step<CentreInBill>[]): Step<CentreInBill>[] => [
  askTo('check'),
  usual.linesOrDelete,
  ...before,
  settleUnscanned,
  audit(request, {
    isToContinue: { hasNoticed: true },
    isToContinue4Tax: { toContinue4Tax: '1' },
  }),
  reload,
  sayAnswer,
]

const plainAudit = auditBy(
  centreIn.requests.check,
  usual.saveStep,
  // The choice for unscanned lines must not be lost to a reading that comes behind it.
  catchUp,
)

/** The audit that decides about the business date. It asks about the tax a second time. */
const datedAudit = (resetFlag: number) =>
  auditBy(
    (id, data) =>
      answerOf($qyApi('stockInBill4cld.checkOrderByBusinessDate', id, resetFlag)({ data })).catch(
        async (failure: ErrorRecord) => {
          if (failure.errorCode === 'isToContinue4Tax') await showConfirm({ message: failure.message ?? '' })
          throw failure
        },
      ),
    checkAppended,
    usual.saveStep,
    reload,
  )

const chooseAudit: Step<CentreInBill> = async (bill, run) => {
  const reset = await chooseDateReset(store.systemParamsCld.stockIn_resetBusDate)
  await runSteps(bill, reset === undefined ? plainAudit : datedAudit(reset), run)
}

export const actions: ActionRow<CentreInBill>[] = [
  usual.remove,
  { text: '复制', type: 'primary', right: 'copy', steps: usual.copySteps },
  usual.giveBack,
  { ...usual.uncheck, shown: (header) => !centreIn.isBeingWeighed(header) && isAt('checked')(header) },
  usual.unRecheck,
  { ...usual.check, steps: [chooseAudit] },
  usual.submit,
  usual.save,
  usual.recheck,
]
