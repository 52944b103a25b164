import type { ActionRow } from '@/bill-common/actions'
import { j4Actions } from '@/bill-common/j4/j4Actions'
import { isAtStage } from '@/bill-common/j4/j4Header'
import { lossReport } from './family'
import type { LossBill, LossHeader } from './record'

const isOpen = (header: LossHeader) => header.billState === 0 && isAtStage(header, '-3', '-1', '0')

export function lossActions(applies: () => boolean): ActionRow<LossBill>[] {
  const usual = j4Actions(lossReport, { applies, reasonMayBeEmpty: true })
  return [
    { ...usual.remove, shown: isOpen },
    { ...usual.audit, type: 'primary' },
    usual.unaudit,
    { ...usual.save, type: 'info' },
    usual.submit,
    usual.withdraw,
    usual.agree,
    usual.refuse,
  ]
}
