import type { ActionRow } from '@/bill-common/actions'
import { j4Actions } from '@/bill-common/j4/j4Actions'
import { isAtStage, isUnaudited } from '@/bill-common/j4/j4Header'
import { breakBill } from './family'
import type { Bill } from './record'

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(breakBill, { reasonMayBeEmpty: true })
  return [
    { ...usual.remove, shown: (header) => isUnaudited(header) && isAtStage(header, '-3', '-1', '0') },
    { ...usual.audit, type: 'primary' },
    usual.unaudit,
    { ...usual.save, type: 'info' },
    usual.submit,
    usual.withdraw,
    usual.agree,
    usual.refuse,
  ]
}
