import { say, type ActionRow, type Step } from '@/bill-common/actions'
import { shopWord } from '@/bill-common/editions'
import { j4Actions, onlyIf } from '@/bill-common/j4/j4Actions'
import { needFields } from '@/bill-common/j4/j4Header'
import type { Pair } from './directions'
import { insideMoveBill } from './family'
import type { Bill } from './record'

/** Checks the header before goods are picked or imported. */
export const checkHeader: Step<Bill> = ({ header }) =>
  needFields(header, {
    业务日期: header.id || header.businessDate,
    [shopWord()]: header.shopDTO?.id,
    入库仓库: header.inHouseDTO?.id,
    出库仓库: header.outHouseDTO?.id,
  })

export function actions(pair: Pair): ActionRow<Bill>[] {
  const usual = j4Actions(insideMoveBill, { saved: say('保存成功') })
  return [
    onlyIf(({ progress }) => progress !== '-2', usual.remove),
    // The audit of weighed goods doesn't depend on the warehouses, only on the right.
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
