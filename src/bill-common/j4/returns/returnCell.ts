import { specRow, unlessZero, type CellDefinition } from '../../line-list/cell'
import type { LineLocks } from '../../line-list/lineLocks'
import { chooseUnit, editLineCopy } from '../../line-list/linePopups'
import type { LineUnit } from '../../lines'
import { photoRow, savePhotos } from '../../photos/linePhotos'
import { show, type Row } from '../../rows/rows'
import { taxText } from '../../taxes'
import { assistAmountRow, needAmounts } from '../assistAmount'
import { reasonRow } from '../lineRows'
import { lineMemoRow } from '../receiptRows'
import { isWeighed } from '../weighedLocks'
import type { ReturnLine, ReturnMoney } from './returnLine'

interface ReturnCell<Line extends ReturnLine> {
  money: ReturnMoney<Line>
  editorRows: readonly Row<Line>[]
  /** The bill can only be read. */
  isClosed: () => boolean
  locks?: LineLocks<Line>
  /** Whether the user may see the money with tax. */
  seesMoney?: () => boolean
  /** Whether another unit can be chosen; without it there is only the receipt's. */
  changesUnit?: (line: Line) => boolean
  /** The units to choose from: all that the goods have, without it. */
  findUnits?: (line: Line) => Promise<LineUnit[]>
  /** The second amount of lines that can be changed can only be read. */
  keepsAssist?: () => boolean
  /** What is said of an amount of 0. */
  zeroMessage?: string
  /** Without a button in the editor of lines that can only be read. */
  isBare?: boolean
}

/** A line that goes back, in the bill and in its search. The scale's second amount holds in all families. */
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
    specRow(),
    {
      label: '',
      field: 'busUnitOutAmount',
      unit: ({ unitDTO }) => unitDTO?.name,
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
      // An amount that has to stay doesn't follow.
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
  /** Whether the user may see a figure; all of them without it. */
  sees?: (figure: keyof typeof figures) => boolean
  /** Behind the figures. */
  more?: readonly Row<Line>[]
  /** Between the memo and the photos: a heading without it. */
  scale?: readonly Row<Line>[]
}

/** Why the goods go back, with a memo and photos. */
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
