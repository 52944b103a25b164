import { refuseWhileOpen, runSteps } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/cloud/cloudBill'
import { pickGoods } from '@/bill-common/goods-picker/pickGoods'
import { searchIcon, searchLines } from '@/bill-common/line-list/linePopups'
import { headerReasons } from './actions'
import { centerInside4cld, type Bill, type Header, type Line } from './family'
import { headerTabs } from './headerRows'
import { goodsPicker, lineCell } from './lineRules'

export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [refuseWhileOpen(headerReasons(bill.id ? 'fail' : 'top'))])
  bill.lines = await pickGoods(bill.lines, goodsPicker(bill.header))
}

export function contentOf(bill: Bill): ContentDefinition<Header, Line> {
  const cell = lineCell(bill)

  const search = () =>
    searchLines(bill.lines, {
      cell,
      houseOf: () => bill.header.inStore,
      houseLabel: '入库仓库：',
      canDelete: centerInside4cld.can('delDetail'),
      disabled: !bill.isEditable('editor'),
    })

  return {
    tabs: headerTabs(bill),
    states: stateLabels,
    cell,
    icons: () => [
      { icon: 'addGoods', label: '添加品项', shown: bill.isEditable(), tap: () => addLines(bill) },
      searchIcon(bill, search),
    ],
    canDelete: () => centerInside4cld.can('delDetail'),
  }
}
