import { runSteps } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { removeEmptied } from '@/bill-common/lines'
import { checkHeader } from './actions'
import { pickFinished } from './finishedPicker'
import { headerTabs } from './headerRows'
import { finishedCell, searchBill } from './lineRules'
import type { Bill, Header, Line } from './record'

/** Lets the user pick finished goods, once the header is complete. */
export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  bill.lines = await pickFinished(bill)
}

export const contentOf = (bill: Bill): ContentDefinition<Header, Line> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: finishedCell(bill),
  icons: () => [
    { icon: 'addGoods', label: '添加品项', shown: bill.isEditable(), tap: () => addLines(bill) },
    searchIcon(bill, searchBill),
  ],
  canDelete: () => true,
  remove: removeEmptied('factCount'),
})
