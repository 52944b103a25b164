import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { addLines } from './addLines'
import { removeWithAttached } from './attachedGoods'
import { headerTabs } from './headerRows'
import { lineCell, searchOrderLines } from './lineRules'
import { can, type OrderBill, type OrderHeader, type OrderLine } from './record'
import { orderByForecast, showBasis } from './smart/smartOrder'

export const contentOf = (bill: OrderBill): ContentDefinition<OrderHeader, OrderLine> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  icons: () => [
    {
      icon: 'add-o',
      label: '添加品项',
      shown: bill.isEditable() && can('addDetail'),
      tap: () => addLines(bill),
    },
    searchIcon(bill, searchOrderLines),
    {
      icon: 'info-o',
      label: '智能订货依据',
      shown: bill.header.autoType === 2 && can('smartOrder'),
      alwaysOn: true,
      tap: () => showBasis(bill),
    },
    {
      icon: 'chart-trending-o',
      label: '智能订货',
      shown: bill.isEditable() && can('smartOrder'),
      tap: () => orderByForecast(bill),
    },
  ],
  canDelete: () => true,
  remove: removeWithAttached,
})
