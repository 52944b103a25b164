import type { ActionRow } from '@/bill-common/actions'
import { cloudActions, taxAgreements } from '@/bill-common/cloud/cloudActions'
import { isAt } from '@/bill-common/cloud/cloudBill'
import { stockApplyBill4cld, type Bill } from './family'

const usual = cloudActions(stockApplyBill4cld, { agreements: taxAgreements })
export const { leaving } = usual

export const actions: ActionRow<Bill>[] = [
  usual.remove,
  { text: '复制', type: 'primary', right: 'copy', steps: usual.copySteps },
  usual.giveBack,
  // These bills have no second check, so its state doesn't matter.
  { ...usual.unaudit, shown: isAt('checked') },
  usual.audit,
  usual.submit,
  usual.save,
]
