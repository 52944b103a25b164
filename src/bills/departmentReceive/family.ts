import { billFamilies } from '@/core/pure/billFamilies'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { closedByRefusal } from '@/bill-common/j4/j4Header'
import { issueLossMoney } from '@/bill-common/j4/issueLossMoney'
import { can, houseOf, isOn, type Header, type Line } from './record'

export const departmentReceive = defineJ4Family<Header, Line, 'departmentReceiveBill'>({
  ...billFamilies.departmentReceive,
  user: 'both',
  userOf: { delete: 'query', unCheck: 'query', modify: 'query', editAndCheck: 'path', reCheck: 'path' },
  readsTwice: true,
  approval: { billType: 24, isOn: (): boolean => isOn('sysEnableApproval') },
  isEditable: (header, part) =>
    can(part === 'header' ? 'editMainBill' : 'editAmount') && closedByRefusal('editor')(header, part),
  houseOf,
  prepareLine: issueLossMoney.read,
  figures: issueLossMoney.figures,
  keptLists: ['billBom'],
})
