import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import type { ReturnLine } from '@/bill-common/j4/returns/returnLine'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { addLines } from './addLines'
import { headerTabs } from './headerRows'
import { lineCell, searchBill } from './lineRules'
import type { Header, Bill } from './record'

export const contentOf = (bill: Bill): ContentDefinition<Header, ReturnLine> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  icons: () => [
    {
      icon: 'addGoods',
      label: '添加品项',
      shown: bill.isEditable() && !bill.header.fatherId && !bill.header.stockType,
      tap: () => addLines(bill),
    },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
})
