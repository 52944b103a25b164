import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { pairOf } from '@/bill-common/lines'
import { addLines } from './addLines'
import { headerTabs } from './headerRows'
import { lineCell, searchBill } from './lineRules'
import { isMade, type Bill, type Header, type Line } from './record'

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  houseLabel: '发货仓库：',
  houseOf: ({ outHouseDTO, houseDTO }) => pairOf(outHouseDTO, houseDTO, '收货仓库：'),
  icons: () => [
    {
      icon: 'addGoods',
      label: '添加品项',
      shown: bill.isEditable() && !isMade(bill.header),
      tap: () => addLines(bill),
    },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
})
