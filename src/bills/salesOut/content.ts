import { runSteps } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import type { CountSteps } from '@/bill-common/j4/lines/countIntoBill'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { isSearchClosed, searchIcon, searchLines } from '@/bill-common/line-list/linePopups'
import { addLines } from './addLines'
import { scanIntoSearch } from './codes'
import { countLines } from './count'
import { checkHeader, headerTabs } from './headerRows'
import { lineCell } from './lineRules'
import { can, isByHand, type Bill, type Header, type Line } from './record'

/** `counted`: the steps that follow a count. */
export function contentOf(bill: Bill, counted: CountSteps<Bill>): ContentDefinition<Header, Line> {
  const houseOf = () => bill.header.houseDTO

  async function count(): Promise<void> {
    await runSteps(bill, [checkHeader])
    await countLines(bill, counted)
  }

  const search = () =>
    searchLines(bill.lines, {
      cell: lineCell(bill),
      houseOf,
      canDelete: true,
      disabled: isSearchClosed(bill),
      codes: { way: 'series', take: scanIntoSearch(bill), place: ({ name }) => `出库仓库：${name}` },
    })

  return {
    tabs: headerTabs(bill),
    states: () => stateLabels(bill),
    cell: lineCell(bill),
    houseOf,
    icons: () => [
      {
        icon: 'scanByHandheld',
        label: '红外扫码',
        shown: bill.isEditable() && can('scanBarCodesPDA'),
        tap: count,
      },
      {
        icon: 'addGoods',
        label: '添加品项',
        shown: bill.isEditable() && isByHand(bill.header),
        tap: () => addLines(bill),
      },
      searchIcon(bill, search),
    ],
    canDelete: () => true,
  }
}
