import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { addLines } from './addLines'
import { removeWithAttached } from './attachedGoods'
import { headerTabs } from './headerRows'
import { lineCell, searchBill } from './lineRules'
import { can, type Bill, type Header, type Line } from './record'
import { orderByForecast, showBasis } from './smart/smartOrder'

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  icons: () => [
    {
      icon: 'addGoods',
      label: '添加品项',
      shown: bill.isEditable() && can('addDetail'),
      tap: () => addLines(bill),
    },
    searchIcon(bill, searchBill),
    {
      icon: 'explainForecast',
      label: '智能订货依据',
      shown: bill.header.autoType === 2 && can('smartOrder'),
      alwaysOn: true,
      tap: () => showBasis(bill),
    },
    {
      icon: 'forecast',
      label: '智能订货',
      shown: bill.isEditable() && can('smartOrder'),
      tap: () => orderByForecast(bill),
    },
  ],
  canDelete: () => true,
  remove: removeWithAttached,
})
