import { assistAmountRow, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { issueLossCell } from '@/bill-common/j4/issueLoss/issueLossCell'
import { editIssueLossLine, knownRows } from '@/bill-common/j4/issueLoss/issueLossEditor'
import { issueLossMoney } from '@/bill-common/j4/issueLoss/issueLossMoney'
import { reasonRow } from '@/bill-common/j4/lines/lineRows'
import { findAllUnits } from '@/bill-common/j4/lookups'
import { usualAmount, unlessZero, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { photoRow, savePhotos } from '@/bill-common/photos/linePhotos'
import { show, type Row } from '@/ui/rows/rows'
import { houseOf, type Bill, type Line } from './record'

const editorRows: Row<Line>[] = [
  show('单位', ({ unitDTO }) => unitDTO?.name),
  ...knownRows,
  reasonRow('报损原因', '请选择报损原因'),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  photoRow(),
]

async function changeUnit(line: Line): Promise<void> {
  issueLossMoney.changeUnit(line, await chooseUnit(line, findAllUnits))
}

/** Goods that were issued to a department on receipt keep their unit. */
const keepsUnits = ({ header }: Bill) => header.autoType === 5

const amount = 'busUnitOutAmount'

/** The cell of a line. Without an amount, neither the unit list nor the line editor opens. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  rows: [
    { label: '编号：', text: ({ goodsDTO }) => goodsDTO?.code },
    { label: '非税金额：￥', text: ({ outMoney }) => outMoney },
    {
      ...usualAmount,
      field: amount,
      change: (line) => issueLossMoney.changeAmount(line),
      changeUnit: unlessZero(amount, changeUnit),
      fixedUnit: () => keepsUnits(bill),
    },
    assistAmountRow<Line>({ change: issueLossMoney.changeAssist }),
  ],
  leave: needAmounts(amount, '数量不能为0!'),
  edit: unlessZero(amount, (line) =>
    editLineCopy(line, editorRows, { disabled: !bill.isEditable(), save: (copy) => savePhotos(line, copy) }),
  ),
})

/** Opens the line search, which shows and edits lines like those of a department issue. */
export function searchBill(bill: Bill): Promise<Line[]> {
  return searchLines(bill.lines, {
    cell: issueLossCell({
      edit: (line) => editIssueLossLine(line, !bill.isEditable()),
      changeUnit: keepsUnits(bill) ? undefined : changeUnit,
    }),
    houseOf,
    canDelete: true,
    ticked: false,
    disabled: isSearchClosed(bill),
  })
}
