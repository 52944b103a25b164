import { refuseWhileOpen, type ActionRow } from '@/bill-common/actions'
import { j4Actions, onlyIf, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { isAtStage, isPastApproval } from '@/bill-common/j4/j4Header'
import { ediActions } from '@/bill-common/j4/orders/supplierOrder'
import { directOrderBill } from './family'
import type { Bill, Header } from './record'

const checkDates = refuseWhileOpen<Header>([
  { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!', toast: 'fail' },
  { applies: ({ arriveDate }) => !arriveDate, message: '请先选择到货日期!', toast: 'fail' },
])

const isOutsideApproval = (header: Header) => isAtStage(header, '-1', '0')

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(directOrderBill, { reasonMayBeEmpty: true })
  const edi = ediActions(directOrderBill)
  const rows: ActionRow<Bill>[] = [
    onlyIf((header) => isAtStage(header, '-3', '-1', '0'), usual.remove),
    {
      ...usual.audit,
      shown: (header, bill) => header.billState === 0 && isPastApproval(header, bill),
      steps: [refuseEmpty, ...usual.audit.steps],
    },
    usual.unaudit,
    usual.save,
    onlyIf(isOutsideApproval, edi.sendOut),
    onlyIf(isOutsideApproval, edi.takeBack),
    usual.submit,
    usual.withdraw,
    usual.agree,
    usual.refuse,
  ]
  return rows.map((row) => ({ ...row, steps: [checkDates, ...row.steps] }))
}
