import { expect, it } from 'vitest'
import type { ActionRow } from '@/bill-common/actions'
import type { J4Header } from '@/bill-common/j4/j4Header'
import type { AnyBill } from '@/bill-common/useBillEditor'
import { actions as issueActions } from '../departmentReceive/actions'
import { actions as otherOutActions } from '../otherOut/actions'
import { actions as saleActions } from '../salesOut/actions'
import { actions as purchaseReturnActions } from '../shopReturnBill/actions'
import { actions as applyActions } from '../stockApply/actions'
import { actions as distributionActions } from '../uniformDistributionOut/actions'

it.each<[string, () => readonly unknown[]]>([
  ['department issues', issueActions],
  ['other shipments', otherOutActions],
  ['sales', saleActions],
  ['returns', purchaseReturnActions],
  ['requisitions', applyActions],
  ['distributions', distributionActions],
])('offers to undo the second check of %s before the audit can be undone', (_what, actions) => {
  const shown = (header: J4Header) =>
    (actions() as ActionRow<AnyBill & { header: J4Header }>[])
      .filter((row) => row.shown?.(header, { header } as never))
      .map(({ text }) => text)
      .filter((text) => ['反审', '复审', '取消复审'].includes(text))
  expect(shown({ billState: 1, billReState: 1 })).toEqual(['取消复审'])
  expect(shown({ billState: 1, billReState: 0 })).toEqual(['反审', '复审'])
})
