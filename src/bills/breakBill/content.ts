import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { netTotal } from '@/bill-common/j4/figures/netTotal'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { addLines } from './addLines'
import { headerTabs } from './headerRows'
import { lineCell, searchBill } from './lineRules'
import { addBoms, addDishes, viewBoms, viewDishes } from './recipes'
import { can, type Bill, type Header, type Line } from './record'

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: lineCell(bill),
  summary: () => netTotal(bill.lines, 'outMoney'),
  icons() {
    // The server takes no further goods into a report whose goods were scanned.
    const takesMore = bill.header.autoType !== 3
    const canAdd = takesMore && bill.isEditable()
    const hasBoms = takesMore && can('bomBreak')
    // Distribution centres (`organType` 1) sell no dishes.
    const hasDishes = takesMore && can('foodBreak') && bill.header.shopDTO?.organType !== 1
    return [
      { icon: 'chooseBoms', label: '按BOM报损', shown: canAdd && hasBoms, tap: () => addBoms(bill) },
      { icon: 'viewBoms', label: '查看BOM', shown: hasBoms, tap: () => viewBoms(bill) },
      { icon: 'chooseDishes', label: '按菜品报损', shown: canAdd && hasDishes, tap: () => addDishes(bill) },
      { icon: 'viewDishes', label: '查看菜品', shown: hasDishes, tap: () => viewDishes(bill) },
      { icon: 'addGoods', label: '添加品项', shown: canAdd, tap: () => addLines(bill) },
      searchIcon(bill, searchBill),
    ]
  },
  canDelete: () => true,
})
