import { inEdition } from '@/bill-common/editions'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import { issueLossMoney } from '@/bill-common/j4/issueLoss/issueLossMoney'
import { round } from '@/bill-common/round'
import { billFamilies } from '@/core/pure/billFamilies'
import { houseOf, isOn, type Header, type Line } from './record'

/** Loss reports: goods that went bad or broke, by warehouse. */
export const breakBill = defineJ4Family<Header, Line, 'breakBill'>({
  ...billFamilies.breakBill,
  user: 'query',
  userOf: { editAndCheck: 'path' },
  readsTwice: true,
  approval: {
    billType: 28,
    isOn: (): boolean => isOn('sysEnableApproval'),
    isSure: () => inEdition('ED_ALDER'),
  },
  houseOf,
  figures: issueLossMoney.figures,
  prepareLine(line) {
    issueLossMoney.read(line)
    line.taxOutMoney = round(line.taxOutMoney)
  },
  keptLists: ['billBom', 'billFood'],
})
