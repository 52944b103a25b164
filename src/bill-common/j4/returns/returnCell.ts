import { usualAmount, unlessZero, type CellDefinition } from '../../line-list/cell'
import type { LineLocks } from '../../line-list/lineLocks'
import { chooseUnit, editLineCopy } from '../../line-list/linePopups'
import type { LineUnit } from '../../lines'
import { photoRow, savePhotos } from '../../photos/linePhotos'
import { show, type Row } from '@/ui/rows/rows'
import { taxText } from '../../taxes'
import { assistAmountRow, needAmounts } from '../figures/assistAmount'
import { reasonRow } from '../lines/lineRows'
import { lineMemoRow } from '../receipts/receiptRows'
import { isWeighed } from '../lines/weighedLocks'
import type { ReturnLine, ReturnMoney } from './returnLine'

interface ReturnCell<Line extends ReturnLine> {
  money: ReturnMoney<Line>
  editorRows: readonly Row<Line>[]
  /** Whether the bill is read-only. */
  isClosed: () => boolean
  locks?: LineLocks<Line>
  /** Whether the user may see the money with tax. */
  seesMoney?: () => boolean
  /** Whether the user can choose another unit; by default only the receipt's unit is possible. */
  changesUnit?: (line: Line) => boolean
  /** Finds the units to choose from; by default all units of the goods. */
  findUnits?: (line: Line) => Promise<LineUnit[]>
  /** Makes the second amount read-only, even on lines that can be edited. */
  keepsAssist?: () => boolean
  /** The message for an amount of 0. */
  zeroMessage?: string
  /** Leaves out the button in the editor of read-only lines. */
  isBare?: boolean
}

/** The cell of a returned line, in the bill and in its search. Weighed second amounts are locked in all families. */
export const returnCell = <Line extends ReturnLine>({
  money,
  editorRows,
  isClosed,
  locks,
  seesMoney = () => true,
  changesUnit,
  findUnits,
  keepsAssist,
  zeroMessage = '退货数量不能为0!',
  isBare,
}: ReturnCell<Line>): CellDefinition<Line> => ({
  locks,
  rows: [
    { label: '含税金额：￥', text: ({ outMoneyWithTax }) => outMoneyWithTax, shown: seesMoney },
    {
      ...usualAmount,
      field: 'busUnitOutAmount',
      locked: locks?.amount,
      change: money.changeAmount,
      changeUnit:
        changesUnit &&
        unlessZero('busUnitOutAmount', async (line) =>
          money.changeUnit(line, await chooseUnit(line, findUnits)),
        ),
      fixedUnit: (line) => !changesUnit?.(line),
    },
    assistAmountRow<Line>({
      locked: (line) => isWeighed(line) || keepsAssist?.(),
      // A locked amount doesn't follow the second amount.
      change: (line) => locks?.amount?.(line) || money.changeAssist(line),
    }),
  ],
  leave: needAmounts('busUnitOutAmount', zeroMessage),
  edit: (line) =>
    editLineCopy(line, editorRows, {
      disabled: isClosed(),
      isBare,
      save: (copy) => savePhotos(line, copy),
    }),
})

const figures = {
  price: show<ReturnLine>('非税单价', ({ price }) => price),
  money: show<ReturnLine>('非税金额', ({ outMoney }) => outMoney),
  taxMoney: show<ReturnLine>('税额', ({ taxOutMoney }) => taxOutMoney),
  rate: show<ReturnLine>('税率', ({ tax }) => taxText(tax)),
}

interface ReturnEditor<Line> {
  /** Whether the user may see a figure; by default all are shown. */
  sees?: (figure: keyof typeof figures) => boolean
  /** Rows after the figures. */
  more?: readonly Row<Line>[]
  /** Rows between the memo and the photos; by default a heading. */
  scale?: readonly Row<Line>[]
}

/** The rows of the line editor: figures, the reason of the return, a memo and photos. */
export const returnEditorRows = <Line extends ReturnLine = ReturnLine>({
  sees = () => true,
  more = [],
  scale = [show('图片', () => '')],
}: ReturnEditor<Line> = {}): Row<Line>[] => [
  show('单位', ({ unitDTO }) => unitDTO?.name),
  ...Object.entries(figures).map(([figure, row]) => ({
    ...row,
    shown: () => sees(figure as keyof typeof figures),
  })),
  ...more,
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  reasonRow('退货原因', '请选择原因'),
  lineMemoRow,
  ...scale,
  photoRow<Line>(),
]
