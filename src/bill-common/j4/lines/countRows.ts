import type { AmountRow, CellText } from '../../line-list/cell'
import type { BillLine } from '../../lines'
import { isWeighed } from './weighedLocks'

interface CountableLine extends BillLine {
  busUnitOutAmount?: number | string
  scanAmount?: number | string
  isWeightSign?: boolean
}

const unit = ({ unitDTO }: BillLine) => unitDTO?.name

/** The rows of a cell while goods are counted: the bill's amount, and the count that may replace it. */
export const countRows = <Line extends CountableLine>(
  change: (line: Line) => unknown,
): (AmountRow<Line> | CellText<Line>)[] => [
  { label: '单据数量：', text: (line) => `${line.busUnitOutAmount ?? 0} ${unit(line) ?? ''}` },
  {
    label: '扫码数量：',
    field: 'scanAmount',
    holder: (line) => line,
    unit,
    alwaysOn: true,
    locked: isWeighed,
    change,
  },
]
