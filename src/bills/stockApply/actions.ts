import { ask, copy, needLines, reload, say, type ActionRow } from '@/bill-common/actions'
import { j4Actions, onlyIf } from '@/bill-common/j4/j4Actions'
import { isAtStage } from '@/bill-common/j4/j4Header'
import { savePlan } from '@/bill-common/order-plans/savePlan'
import { openPopup } from '@/ui/popups/popups'
import { addLines } from './addLines'
import { stockApply } from './family'
import { BILL_TYPE, type Bill } from './record'
import ReducePage from './ReducePage.vue'

/** Reads the bill again afterwards if the result of the reduction is unknown. */
const reduce = (bill: Bill) => openPopup(ReducePage, { bill }).finally(() => bill.catchUp())

export function actions(): ActionRow<Bill>[] {
  const checkContent = needLines(addLines)
  const usual = j4Actions(stockApply, { checkContent })
  return [
    { ...usual.save, type: 'info' },
    usual.remove,
    {
      text: '减单',
      type: 'primary',
      right: 'reduce',
      shown: ({ billState }) => billState === 1,
      steps: [reload, reduce],
    },
    { ...usual.audit, type: 'primary' },
    onlyIf(({ billReState }) => billReState === 0, usual.unaudit),
    { ...usual.recheck, type: 'primary' },
    usual.unRecheck,
    {
      text: '复制',
      type: 'primary',
      right: 'copy',
      steps: [
        ask('确定要复制该单据吗?'),
        checkContent,
        copy(stockApply.requests.copy, { stays: true }),
        say('复制成功'),
      ],
    },
    {
      text: '存为常订品项方案',
      type: 'primary',
      right: 'oftenGoodsPlan',
      shown: (header) => header.billState === 0 && isAtStage(header, '-3', '-1', '0'),
      decides: false,
      steps: [checkContent, savePlan(stockApply, BILL_TYPE)],
    },
    usual.submit,
    usual.withdraw,
    usual.agree,
    usual.refuse,
  ]
}
