import { billFamilies } from '@/core/pure/billFamilies'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { closedByRefusal } from '@/bill-common/j4/j4Header'
import { issueLossMoney } from '@/bill-common/j4/issueLoss/issueLossMoney'
import { can, houseOf, isOn, type Header, type Line } from './record'

const usual = defineJ4Family<Header, Line, 'departmentReceiveBill'>({
  ...billFamilies.departmentReceive,
  user: 'both',
  userOf: { delete: 'query', unCheck: 'query', modify: 'query', editAndCheck: 'path', reCheck: 'path' },
  readsTwice: true,
  approval: { billType: 24, isOn: (): boolean => isOn('sysEnableApproval') },
  isEditable: closedByRefusal('editor'),
  houseOf,
  prepareLine: issueLossMoney.read,
  figures: issueLossMoney.figures,
  keptLists: ['billBom'],
})

export const departmentReceive: typeof usual = {
  ...usual,
  /** Header and lines of a stored bill need rights of their own. */
  isEditable: (header, part) =>
    usual.isEditable(header, part) && (!header.id || can(part === 'header' ? 'editMainBill' : 'editAmount')),
}
