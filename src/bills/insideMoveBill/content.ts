import { runSteps } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { netTotal } from '@/bill-common/j4/figures/netTotal'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { removeEmptied } from '@/bill-common/lines'
import { checkHeader } from './actions'
import type { Pair } from './directions'
import { headerTabs } from './headerRows'
import { importBoms, importDishes, viewBoms, viewDishes } from './imports'
import { lineCell, pickMoveLines, searchBill } from './lineRules'
import { can, isQuick, type Bill, type Header, type Line } from './record'

/** Lets the user pick goods, once the header is complete. */
export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  bill.lines = await pickMoveLines(bill)
}

export const contentOf = (bill: Bill, pair: Pair): ContentDefinition<Header, Line> => {
  const takesBoms = () => can('insideMoveBOM') && !isQuick(bill.header)
  // Distribution centres (`organType` 1) have no kitchen.
  const takesDishes = () =>
    can('insideMoveFood') && !isQuick(bill.header) && bill.header.shopDTO?.organType !== 1
  return {
    tabs: headerTabs(bill, pair),
    states: () => stateLabels(bill),
    cell: lineCell(bill),
    summary: () => netTotal(bill.lines, 'inMoney'),
    icons: () => [
      searchIcon(bill, searchBill),
      {
        icon: 'addGoods',
        label: '添加品项',
        shown: bill.isEditable() && can('editAmount') && !isQuick(bill.header),
        tap: () => addLines(bill),
      },
      { icon: 'viewDishes', label: '查看菜品', shown: takesDishes(), tap: () => viewDishes(bill) },
      {
        icon: 'chooseDishes',
        label: '选择菜品',
        shown: bill.isEditable() && takesDishes(),
        tap: () => runSteps(bill, [checkHeader, importDishes]),
      },
      { icon: 'viewBoms', label: '查看BOM', shown: takesBoms(), tap: () => viewBoms(bill) },
      {
        icon: 'chooseBoms',
        label: '选择BOM',
        shown: bill.isEditable() && takesBoms(),
        tap: () => runSteps(bill, [checkHeader, importBoms]),
      },
    ],
    canDelete: () => true,
    remove: removeEmptied('busUnitInAmount'),
  }
}
