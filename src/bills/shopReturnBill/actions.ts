import type { ActionRow } from '@/bill-common/actions'
import { j4Actions, onlyIf, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { isWeighingFree } from '@/bill-common/j4/j4Header'
import { auditReturn } from '@/bill-common/j4/returns/auditReturn'
import { shopReturnBill } from './family'
import { checkHeader } from './headerRows'
import { isForeign, type Bill } from './record'

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(shopReturnBill)
  const checked: ActionRow<Bill>[] = [
    auditReturn(shopReturnBill, usual.audit, refuseEmpty),
    onlyIf(({ billReState }) => billReState === 0, usual.unaudit),
    onlyIf(isWeighingFree, usual.recheck),
    usual.unRecheck,
    usual.save,
  ]
  return [
    { ...onlyIf((header) => !isForeign(header), usual.remove), alwaysOn: true },
    ...checked.map((row) => ({ ...row, steps: [checkHeader, ...row.steps] })),
  ]
}
