import { runSteps, type Run } from '@/bill-common/actions'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import { stateLabels } from '@/bill-common/j4/j4Header'
import { checkHeader, saveCount, type CountSteps } from './actions'
import { importBoms, viewBoms } from './boms'
import { countIssue } from './count'
import { headerTabs } from './headerRows'
import { lineCell, pickLines, searchIssueLines } from './lineRules'
import { can, isByHand, isOn, isQuick, type IssueBill, type IssueHeader, type IssueLine } from './record'

/** Lets the user pick goods for a bill whose header is complete. */
export async function addLines(bill: IssueBill): Promise<void> {
  await runSteps(bill, [checkHeader])
  bill.lines = await pickLines(bill)
}

async function count(bill: IssueBill, { store, stored, left }: CountSteps): Promise<void> {
  const { id } = bill
  await runSteps(bill, [checkHeader])
  try {
    bill.lines = await countIssue(bill, store)
  } catch (declined) {
    if (bill.id !== id) await runSteps(bill, left)
    throw declined
  }
  const run: Run = {}
  await runSteps(bill, [store, ...stored], run)
}

interface Options {
  /** The approval does. */
  applies?: () => boolean
  counted?: CountSteps
}

export const contentOf = (
  bill: IssueBill,
  { applies = () => false, counted = saveCount }: Options = {},
): ContentDefinition<IssueHeader, IssueLine> => {
  const takesLines = () => bill.isEditable() && can('editAmount')
  return {
    tabs: headerTabs(bill, applies),
    states: (header) => stateLabels(header, applies() && isOn('sysEnableApproval')),
    cell: lineCell(bill),
    icons: () => [
      {
        icon: 'search',
        label: '搜索品项',
        tap: async () => (bill.lines = await searchIssueLines(bill)),
      },
      {
        icon: 'add-o',
        label: '添加品项',
        shown: takesLines() && isByHand(bill.header),
        tap: () => addLines(bill),
      },
      {
        icon: 'scan',
        label: '红外扫码',
        shown: takesLines() && (isByHand(bill.header) || isQuick(bill.header)) && can('scanBarCodesPDA'),
        tap: () => count(bill, counted),
      },
      {
        icon: 'orders-o',
        label: '查看BOM',
        shown: isByHand(bill.header) && can('departmentBOM'),
        tap: () => viewBoms(bill),
      },
      {
        icon: 'cluster-o',
        label: '选择BOM',
        shown: takesLines() && isByHand(bill.header) && can('departmentBOM'),
        async tap() {
          await runSteps(bill, [checkHeader])
          await importBoms(bill)
        },
      },
    ],
    canDelete: () => true,
    remove(line) {
      line.busUnitOutAmount = 0
      bill.removeLine(line)
    },
  }
}
