import { refuseWhileOpen, type ActionRow, type Step } from '@/bill-common/actions'
import { alertAnswer, j4Actions, onlyIf } from '@/bill-common/j4/j4Actions'
import { isUnrechecked } from '@/bill-common/j4/j4Header'
import { departmentReceive } from './family'
import { isOn, isQuick, type Bill, type Header } from './record'

const needHeader = refuseWhileOpen<Header>([
  { message: '请先选择业务日期!', applies: ({ businessDate }) => !businessDate },
  { message: '请先选择出库机构!', applies: ({ shopDTO }) => !shopDTO?.id },
  { message: '请先选择部门!', applies: ({ departmentDTO }) => !departmentDTO?.id },
  { message: '请先选择科目!', applies: ({ subjectDTO }) => isOn('viewSubject') && !subjectDTO?.id },
  {
    message: '请先选择单据类型!',
    applies: ({ businessTypeDTO }) => isOn('viewSubject') && !businessTypeDTO?.id,
  },
])

/** Quick issues keep the header that the server has given them. */
export const checkHeader: Step<Bill> = (bill, run) => isQuick(bill.header) || needHeader(bill, run)

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(departmentReceive, { checks: [checkHeader], agreed: alertAnswer })
  // Submissions don't check the header: many users have no right to fill it in.
  const { submit } = j4Actions(departmentReceive)
  return [
    usual.remove,
    usual.audit,
    onlyIf(isUnrechecked, usual.unaudit),
    usual.save,
    usual.recheck,
    usual.unRecheck,
    usual.weigh,
    usual.unweigh,
    usual.endWeighing,
    submit,
    usual.withdraw,
    usual.agree,
    usual.refuse,
  ]
}

/** Lists that the server expects in the request for a new bill. */
export const sentAtStart = () => ({ detailMdf: null, detailDel: null })
