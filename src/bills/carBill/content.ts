import { runSteps } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { removeEmptied } from '@/bill-common/lines'
import { checkHeader } from './actions'
import { pickFinished } from './finishedPicker'
import { headerTabs } from './headerRows'
import { finishedCell, searchFinished } from './lineRules'
import type { CarBill, CarHeader, FinishedLine } from './record'

/** Lets the user pick finished goods for a bill whose header is complete. */
export async function addLines(bill: CarBill): Promise<void> {
  await runSteps(bill, [checkHeader])
  bill.lines = await pickFinished(bill)
}

export const contentOf = (bill: CarBill): ContentDefinition<CarHeader, FinishedLine> => ({
  tabs: headerTabs(bill),
  states: () => stateLabels(bill),
  cell: finishedCell(bill, () => !bill.isEditable()),
  icons: () => [
    { icon: 'add-o', label: '添加品项', shown: bill.isEditable(), tap: () => addLines(bill) },
    searchIcon(bill, searchFinished),
  ],
  canDelete: () => true,
  remove: removeEmptied('factCount'),
})
