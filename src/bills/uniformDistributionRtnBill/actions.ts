import { refuseWhileOpen, runSteps, say, type ActionRow, type Step } from '@/bill-common/actions'
import { inEdition } from '@/bill-common/editions'
import { j4Actions, onlyIf, refuseEmpty } from '@/bill-common/j4/j4Actions'
import { auditReturn } from '@/bill-common/j4/returns/auditReturn'
import { uniformDistributionRtnBill } from './family'
import type { Header, Bill } from './record'

const isAudited = ({ billState }: Header) => billState === 1

const checkContent: Step<Bill> = (bill, run) =>
  runSteps(
    bill,
    [
      refuseEmpty,
      refuseWhileOpen<Header>([
        {
          applies: (header) => inEdition('ED_HAZEL') && !header.departmentDTO?.id,
          message: '部门不能为空',
          toast: 'fail',
        },
      ]),
    ],
    run,
  )

export function actions(): ActionRow<Bill>[] {
  const usual = j4Actions(uniformDistributionRtnBill, {
    checkContent,
    saved: say('保存成功'),
  })
  return [
    usual.remove,
    auditReturn(uniformDistributionRtnBill, usual.audit, checkContent),
    onlyIf(({ billReState }) => billReState === 0, usual.unaudit),
    usual.recheck,
    { ...onlyIf(isAudited, usual.unRecheck), right: 'unRecheck' },
    usual.save,
    usual.weigh,
    usual.unweigh,
    usual.endWeighing,
  ]
}
