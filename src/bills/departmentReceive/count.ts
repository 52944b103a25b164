import { countedLine } from '@/bill-common/j4/lines/countIntoBill'
import { issueLossMoney } from '@/bill-common/j4/issueLoss/issueLossMoney'
import type { House } from '@/bill-common/lines'
import { refuse } from '@/bill-common/refuse'
import { findByBarCode } from '@/bill-common/scan/codes'
import { wasCounted } from '@/bill-common/scan/count'
import { countGoods } from '@/bill-common/scan/countGoods'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { lineCell } from './lineRules'
import { housesOf } from './lookups'
import { can, houseOf, isQuick, type Bill, type Line } from './record'

/** Recalculates money and second amount from the count while goods are scanned. */
function followCount(line: Line): void {
  issueLossMoney.followAmount(line, 'scanAmount')
  $qyJ4Calculation.changeAssistAmount(line, 'scanAmount', 'amount')
}

function newLine(scanned: Line, house: House): Line {
  const line = { ...countedLine(scanned, house), freightMoney: 0 }
  followCount(line)
  return line
}

/** Issues goods with the handheld's scanner, one by one and warehouse by warehouse. `save` stores the bill so far. */
export const countIssue = (bill: Bill, save: (lines: Line[]) => Promise<Line[]>): Promise<Line[]> =>
  countGoods(bill.lines, {
    amount: 'busUnitOutAmount',
    houseOf,
    cell: lineCell(bill, { scans: true, isReadOnly: () => true }),
    disabled: !can('save'),
    countsOn: wasCounted,
    find: findByBarCode<Line>,
    add: (scanned, house) => (isQuick(bill.header) ? refuse('快速领用不能新增!') : newLine(scanned, house)),
    follow: followCount,
    setAmount: issueLossMoney.setAmount,
    houses: {
      lookup: housesOf(bill.header, true),
      save,
    },
  })
