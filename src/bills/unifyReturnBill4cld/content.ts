import { $qyStateMiddleware } from '@/core/pure/states'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { auditLabel } from '@/bill-common/cloud/cloudBill'
import { searchIcon, searchLines } from '@/bill-common/line-list/linePopups'
import { unifyReturnBill4cld, type Bill, type Header, type Line } from './family'
import { headerTabs } from './headerRows'
import { lineCell } from './lineRules'

const houseLabel = '入库仓库：'
const weighingLabel = $qyStateMiddleware.getStateName('weightStateCld')

export function contentOf(bill: Bill): ContentDefinition<Header, Line> {
  const cell = lineCell(bill)

  const search = () =>
    searchLines(bill.lines, {
      cell,
      fields: 'code,name,pinYin,barCode',
      houseOf: unifyReturnBill4cld.houseOf,
      houseLabel,
      ticked: false,
      disabled: !bill.isEditable(),
    })

  return {
    tabs: headerTabs(bill),
    states: (header) => [weighingLabel(header.weightState ?? ''), auditLabel(header)],
    cell,
    houseLabel,
    icons: () => [searchIcon(bill, search)],
    canDelete: () => unifyReturnBill4cld.can('delDetail'),
  }
}
