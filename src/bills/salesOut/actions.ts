import { reload, say, type ActionRow, type Step } from '@/bill-common/actions'
import { j4Actions, onlyIf, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { isUnrechecked } from '@/bill-common/j4/j4Header'
import { auditWarned } from '@/bill-common/j4/warnedAudit'
import { showConfirm } from '@/ui/messages'
import { salesOut } from './family'
import { isForeign, type Bill } from './record'

/** The question before an audit. At the audit, goods without a price get the one from the customer's price plan. */
const askToAudit: Step<Bill> = ({ lines }) =>
  showConfirm({
    message: lines.some(({ price }) => price === 0)
      ? '价格为0时自动获取价格方案价格，确定要审核该单据吗?'
      : '确定要审核该单据吗?',
  })

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(salesOut)
  return [
    onlyIf((header) => !isForeign(header), usual.remove),
    {
      ...usual.audit,
      steps: [askToAudit, refuseEmpty, auditWarned(salesOut.requests.audit), reload, say('审核成功')],
    },
    onlyIf((header) => isUnrechecked(header) && header.stockType !== 2, usual.unaudit),
    usual.save,
    usual.recheck,
    onlyIf(({ billState }) => billState === 1, usual.unRecheck),
    usual.weigh,
    usual.unweigh,
    usual.endWeighing,
  ]
}
