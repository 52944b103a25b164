import type { ActionRow } from '@/bill-common/actions'
import { j4Actions } from '@/bill-common/j4/j4Actions'
import { isUnaudited } from '@/bill-common/j4/j4Header'
import { ediActions } from '@/bill-common/j4/orders/supplierOrder'
import { warnedAuditSteps } from '@/bill-common/j4/warnedAudit'
import { shopStraightOrderBill } from './family'
import type { Bill } from './record'

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(shopStraightOrderBill)
  const edi = ediActions(shopStraightOrderBill)
  return [
    { ...usual.remove, shown: isUnaudited },
    { ...usual.audit, shown: isUnaudited, steps: warnedAuditSteps(shopStraightOrderBill.requests.audit) },
    { ...usual.unaudit, shown: ({ billState }) => billState === 1 },
    usual.save,
    edi.sendOut,
    edi.takeBack,
  ]
}
