import { $qyAuth } from '@/core/state/auth'
import {
  refuseZero,
  usualAmount,
  specRow,
  unlessZero,
  type AmountRow,
  type CellDefinition,
} from '../../line-list/cell'
import { wasCounted } from '../../scan/count'
import { assistAmountRow, needAmounts } from '../figures/assistAmount'
import type { IssueLossLine } from './issueLossLine'
import { issueLossMoney } from './issueLossMoney'
import { isWeighed } from '../lines/weighedLocks'

/** Department issues and loss reports share this right. */
const isLocked = (line: IssueLossLine) => isWeighed(line) || !$qyAuth('departmentReceiveBill.editAmount')

const unit = ({ unitDTO }: IssueLossLine) => unitDTO?.name

const assistRow = assistAmountRow<IssueLossLine>({ locked: isLocked, change: issueLossMoney.changeAssist })

export interface IssueLossCellOptions {
  /** Opens the line's details. */
  edit?(line: IssueLossLine): unknown
  /** Lets the user choose another unit. Absent in a quick issue, which keeps its units. */
  changeUnit?(line: IssueLossLine): unknown
  fixedUnit?(): boolean
  /** Shows the count of scanned goods, and the amount that was taken over from an earlier scan. */
  scans?: boolean
}

/** The cell of a line in a department issue or a loss report (`j4`). */
export function issueLossCell({
  edit,
  changeUnit,
  fixedUnit = () => false,
  scans,
}: IssueLossCellOptions): CellDefinition<IssueLossLine> {
  const amountRow: AmountRow<IssueLossLine> = {
    ...usualAmount,
    field: 'busUnitOutAmount',
    locked: isLocked,
    change: (line) => issueLossMoney.changeAmount(line),
    fixedUnit,
    changeUnit: changeUnit && unlessZero('busUnitOutAmount', changeUnit, '数量不能为0!'),
  }
  const scanRows = [
    {
      label: '上次验收数量：',
      text: (line: IssueLossLine) =>
        `${(wasCounted(line) && line.busUnitOutAmount) || 0} ${unit(line) ?? ''}`,
    },
    assistRow,
    {
      label: '扫码数量：',
      field: 'scanAmount',
      unit,
      locked: isLocked,
      alwaysOn: true,
      change: (line: IssueLossLine) => issueLossMoney.changeAmount(line, 'scanAmount'),
    } satisfies AmountRow<IssueLossLine>,
  ]

  return {
    locks: { amount: isLocked },
    rows: [
      { label: '非税金额：￥', text: ({ outMoney }) => outMoney },
      ...(scans ? [specRow(), ...scanRows] : [amountRow, assistRow]),
    ],
    // The second amount can't be typed while goods are scanned, so it isn't demanded.
    leave: scans
      ? (line) => refuseZero(line, 'scanAmount', '数量不能为0!')
      : needAmounts('busUnitOutAmount', '数量不能为0!'),
    edit,
  }
}
