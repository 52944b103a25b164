import { askTo, type ActionRow } from '@/bill-common/actions'
import { cloudActions } from '@/bill-common/cloud/cloudActions'
import { salesOutBill4cld, type Bill } from './family'

const usual = cloudActions(salesOutBill4cld, { agreements: { isToContinue: { isToContinue: '1' } } })
export const { leaving } = usual

export const actions: ActionRow<Bill>[] = [
  usual.remove,
  usual.giveBack,
  usual.unaudit,
  { ...usual.unRecheck, steps: [askTo('unReCheck'), ...usual.unRecheck.steps.slice(1)] },
  usual.audit,
  usual.submit,
  usual.save,
  { ...usual.recheck, steps: [askTo('reCheck'), ...usual.recheck.steps.slice(1)] },
]
