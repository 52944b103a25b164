import { refuseWhileOpen, runSteps, say, type ActionRow, type Step } from '@/bill-common/actions'
import { j4Actions, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { auditReturn } from '@/bill-common/j4/returns/auditReturn'
import { sendReturnOrder } from './family'
import { can, type Header, type Bill } from './record'

/** Users with the right `billType` must choose the type of a bill. */
export const needType: Step<Bill> = refuseWhileOpen<Header>([
  {
    applies: ({ businessTypeDTO }) => !businessTypeDTO?.id && can('billType'),
    message: '请选择单据类型',
  },
])

const checkContent: Step<Bill> = (bill, run) => runSteps(bill, [needType, refuseEmpty], run)

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(sendReturnOrder, { checkContent, saved: say('保存成功') })
  return [usual.remove, auditReturn(sendReturnOrder, usual.audit, checkContent), usual.unaudit, usual.save]
}
