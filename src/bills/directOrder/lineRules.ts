import { refuseLackingAssist } from '@/bill-common/j4/figures/assistAmount'
import { splitFreight } from '@/bill-common/j4/receipts/freight'
import { scaleRows } from '@/bill-common/j4/lines/lineRows'
import { houseOf, receiptMoney } from '@/bill-common/j4/receipts/receipt'
import {
  differenceOf,
  lineMemoRow,
  receiptCellRows,
  receiptEditorRows,
} from '@/bill-common/j4/receipts/receiptRows'
import { isWeighed } from '@/bill-common/j4/lines/weighedLocks'
import { specRow, type AmountRow, type CellDefinition } from '@/bill-common/line-list/cell'
import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { chooseUnit, editLineCopy, searchLines } from '@/bill-common/line-list/linePopups'
import { refuse } from '@/bill-common/refuse'
import { show, type Row } from '@/ui/rows/rows'
import { scanBarCodes } from '@/bill-common/scan/barCodes'
import { findByBarCode } from '@/bill-common/scan/codes'
import { countGoods } from '@/bill-common/scan/countGoods'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { can, returnStates, type Bill, type Line } from './record'

const money = receiptMoney<Line>()

/** Money of scanned goods, which includes their share of the freight. */
const countedMoney = receiptMoney<Line>({ after: splitFreight })

/** Locks while goods are scanned. The right to type amounts isn't needed for that. */
const scanLocks = (bill: Bill): LineLocks<Line> => ({
  amount: (line) =>
    isWeighed(line) ||
    (!can('shopStraightDZCImportMdfAmount') &&
      [2, 3].includes(bill.header.weightState ?? 0) &&
      Number(line.busUnitInAmount) > 0),
})

const lineLocks = (bill: Bill): LineLocks<Line> => ({
  amount: (line) => scanLocks(bill).amount?.(line) || !can('editAmount'),
})

const editorRows: Row<Line>[] = [
  ...receiptEditorRows<Line>({
    can,
    rights: {
      price: 'seeNoTaxMoney',
      taxPrice: 'seeWithTaxMoney',
      rate: 'seeTaxMoney',
      editPrice: 'ediPrice',
    },
    money,
    changeRate: money.changeRate,
    difference: (line) => differenceOf(line) ?? 0,
  }),
  show('退货状态', ({ additional }) => returnStates[Number(additional?.rtnState ?? -1)]),
  lineMemoRow,
  ...scaleRows,
]

const unit = ({ unitDTO }: Line) => unitDTO?.name

interface CellOptions {
  /** True while goods are scanned: shows the count beside the amount. */
  scans?: boolean
}

export function lineCell(bill: Bill, { scans }: CellOptions = {}): CellDefinition<Line> {
  const locks = scans ? scanLocks(bill) : lineLocks(bill)
  const { gross, amount, assist } = receiptCellRows<Line>({ can, money, locks })
  const countRow: AmountRow<Line> = {
    label: '扫码数量：',
    field: 'scanAmount',
    unit,
    locked: locks.amount,
    alwaysOn: true,
    change: followCount,
  }

  return {
    locks,
    rows: [
      gross,
      ...(scans
        ? [
            specRow(),
            {
              label: '单据数量：',
              text: (line: Line) => `${line.busUnitInAmount ?? ''} ${unit(line) ?? ''}`,
            },
            countRow,
          ]
        : [
            {
              ...amount,
              changeUnit: async (line: Line) => money.changeUnit(line, await chooseUnit(line)),
            },
          ]),
      {
        ...assist,
        // Weighing the bill as a whole locks the amount, but not the second amount.
        locked: (line) => isWeighed(line) || !(scans || can('editAmount')),
        ...(scans && { alwaysOn: true, change: changeCountedAssist }),
      },
    ],
    async leave(line, field) {
      await refuseLackingAssist(line, field === 'scanAmount' ? undefined : 'busUnitInAmount')
    },
    edit: (line) => editLineCopy(line, editorRows, { disabled: scans || !bill.isEditable() }),
  }
}

/** Recalculates money and second amount from the count while goods are scanned. */
function followCount(line: Line): void {
  countedMoney.followAmount(line, 'scanAmount')
  $qyJ4Calculation.changeAssistAmount(line, 'scanAmount', 'amount')
}

/** Follows a typed second amount, which may change the count. A line without a count keeps its money. */
function changeCountedAssist(line: Line): void {
  $qyJ4Calculation.changeAssistAmount(line, 'scanAmount', 'assistAmount')
  countedMoney.followAmount(line, line.scanAmount === undefined ? undefined : 'scanAmount')
}

export const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    disabled: !bill.isEditable(),
    ticked: false,
    codes: {
      way: 'always',
      take: scanBarCodes({ houseOf, locks: lineLocks(bill), setAmount: money.setAmount }),
    },
  })

/** Counts delivered goods with the handheld's scanner. */
export const countPassed = (bill: Bill): Promise<Line[]> =>
  countGoods(bill.lines, {
    amount: 'busUnitInAmount',
    houseOf,
    cell: lineCell(bill, { scans: true }),
    find: findByBarCode<Line>,
    add: () => refuse('无此品项!'),
    follow: followCount,
    setAmount: countedMoney.setAmount,
    takesZero: true,
    keepsChoice: true,
    tapGivesUp: true,
  })
