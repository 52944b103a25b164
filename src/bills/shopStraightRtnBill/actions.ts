import { needLines, say, type ActionRow } from '@/bill-common/actions'
import { j4Actions } from '@/bill-common/j4/j4Actions'
import { importLines } from './content'
import { shopStraightRtnBill } from './family'
import type { Bill } from './record'

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(shopStraightRtnBill, {
    checkContent: needLines(importLines),
    saved: say('保存成功'),
  })
  return [
    usual.remove,
    usual.audit,
    { ...usual.unaudit, shown: ({ billState }) => billState === 1 },
    usual.save,
  ]
}
