import { refuseFor, say, type ActionRow, type Refusal, type Step } from '@/bill-common/actions'
import { shopWord } from '@/bill-common/editions'
import { j4Actions, onlyIf } from '@/bill-common/j4/j4Actions'
import type { Pair } from './directions'
import { internalTransfer } from './family'
import type { MoveBill, MoveHeader } from './record'

/** Before goods are picked or imported. A new bill says in its own way what is missing. */
export const checkHeader: Step<MoveBill> = (bill, run) => {
  const isStored = Boolean(bill.id)
  const needs = (label: string, applies: Refusal<MoveHeader>['applies']): Refusal<MoveHeader> => ({
    message: `请选择${label}${isStored ? '!' : '！'}`,
    toast: isStored ? 'fail' : 'top',
    applies,
  })
  return refuseFor<MoveHeader>([
    needs('业务日期', ({ businessDate }) => !isStored && !businessDate),
    needs(shopWord(), ({ shopDTO }) => !shopDTO?.id),
    needs('入库仓库', ({ inHouseDTO }) => !inHouseDTO?.id),
    needs('出库仓库', ({ outHouseDTO }) => !outHouseDTO?.id),
  ])(bill, run)
}

/** `applies`: the approval does. */
export function moveActions(applies: () => boolean, pair: Pair): ActionRow<MoveBill>[] {
  const usual = j4Actions(internalTransfer, { applies, saved: say('保存成功') })
  return [
    onlyIf(({ progress }) => progress !== '-2', usual.remove),
    // Weighed goods are audited by whoever has the right.
    onlyIf(({ weightState }) => weightState === 3 || pair.mayAudit, usual.audit),
    onlyIf(({ billReState }) => billReState === 0 && pair.mayAudit, usual.unaudit),
    { ...onlyIf(() => pair.mayAudit, usual.recheck), type: 'primary' },
    usual.unRecheck,
    usual.save,
    usual.weigh,
    usual.unweigh,
    usual.endWeighing,
    usual.submit,
    usual.withdraw,
    usual.agree,
    usual.refuse,
  ]
}
