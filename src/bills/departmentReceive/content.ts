import { runSteps, say } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { countIntoBill, savesCount, type CountSteps } from '@/bill-common/j4/lines/countIntoBill'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { searchIcon } from '@/bill-common/line-list/linePopups'
import { removeEmptied } from '@/bill-common/lines'
import { checkHeader } from './actions'
import { importBoms, viewBoms } from './boms'
import { countIssue } from './count'
import { departmentReceive } from './family'
import { headerTabs } from './headerRows'
import { lineCell, pickLines, searchBill } from './lineRules'
import { can, isByHand, isQuick, type Bill, type Header, type Line } from './record'

/** Lets the user pick goods, once the header is complete. */
export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  await pickLines(bill)
}

async function count(bill: Bill, steps: CountSteps<Bill>): Promise<void> {
  await runSteps(bill, [checkHeader])
  await countIntoBill(bill, steps, (save) => countIssue(bill, save))
}

export const contentOf = (
  bill: Bill,
  counted: CountSteps<Bill> = savesCount(departmentReceive, say('保存成功')),
): ContentDefinition<Header, Line> => {
  const takesLines = () => bill.isEditable() && can('editAmount')
  return {
    tabs: headerTabs(bill),
    states: () => stateLabels(bill).reverse(),
    cell: lineCell(bill),
    icons: () => [
      searchIcon(bill, searchBill),
      {
        icon: 'addGoods',
        label: '添加品项',
        shown: takesLines() && isByHand(bill.header),
        tap: () => addLines(bill),
      },
      {
        icon: 'scanByHandheld',
        label: '红外扫码',
        shown: takesLines() && (isByHand(bill.header) || isQuick(bill.header)) && can('scanBarCodesPDA'),
        tap: () => count(bill, counted),
      },
      {
        icon: 'viewBoms',
        label: '查看BOM',
        shown: isByHand(bill.header) && can('departmentBOM'),
        tap: () => viewBoms(bill),
      },
      {
        icon: 'chooseBoms',
        label: '选择BOM',
        shown: takesLines() && isByHand(bill.header) && can('departmentBOM'),
        async tap() {
          await runSteps(bill, [checkHeader])
          await importBoms(bill)
        },
      },
    ],
    canDelete: () => true,
    remove: removeEmptied('busUnitOutAmount'),
  }
}
