import type { ActionRow } from '@/bill-common/actions'
import { j4Actions, onlyIf } from '@/bill-common/j4/j4Actions'
import { isUnrechecked } from '@/bill-common/j4/j4Header'
import { warnedAuditSteps } from '@/bill-common/j4/warnedAudit'
import { uniformDistributionOut } from './family'
import type { Bill } from './record'

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(uniformDistributionOut)
  const right = 'billWeighState'
  return [
    usual.remove,
    { ...usual.audit, steps: warnedAuditSteps(uniformDistributionOut.requests.audit) },
    onlyIf(isUnrechecked, usual.unaudit),
    usual.save,
    usual.recheck,
    onlyIf(({ billState }) => billState === 1, usual.unRecheck),
    { ...usual.weigh, right, class: 'yellow' },
    { ...usual.unweigh, right },
    { ...usual.endWeighing, right },
  ]
}
