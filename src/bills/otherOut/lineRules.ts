import { assistAmountRow, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { countRows } from '@/bill-common/j4/lines/countRows'
import { reasonRow, scaleRows } from '@/bill-common/j4/lines/lineRows'
import { findAllUnits } from '@/bill-common/j4/lookups'
import { outAmountRow } from '@/bill-common/j4/lines/outAmountRow'
import { isWeighed, weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import { refuseZero, specRow, unlessZero, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { show, type Row } from '@/ui/rows/rows'
import { joinCode, readCode } from '@/bill-common/scan/codes'
import { money } from './lineMoney'
import { houseOf, type Bill, type Line } from './record'

const amount = 'busUnitOutAmount'

const editorRows: Row<Line>[] = [
  show('单位', ({ unitDTO }) => unitDTO?.name),
  show('单价', ({ price }) => price),
  show('批次号', ({ batchCode }) => batchCode),
  show('规格', ({ goodsDTO }) => goodsDTO?.spec),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  reasonRow('原因', '请选择原因'),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ...scaleRows,
]

const moneyRow = { label: '含税金额：￥', text: ({ outMoney }: Line) => outMoney }

const assistRow = assistAmountRow<Line>({ locked: isWeighed, change: money.changeAssist })

export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  locks: weighedLocks,
  rows: [
    moneyRow,
    outAmountRow(money, {
      changeUnit: unlessZero(
        amount,
        async (line) => money.changeUnit(line, await chooseUnit(line, findAllUnits)),
        '数量不能为0!',
      ),
    }),
    assistRow,
  ],
  leave: needAmounts(amount, '数量不能为0!'),
  edit: (line) => editLineCopy(line, editorRows, { disabled: !bill.isEditable() }),
})

/** The cell of a line while goods are counted. The money follows the count at once, the second amount afterwards. */
export const countCell: CellDefinition<Line> = {
  locks: weighedLocks,
  rows: [
    moneyRow,
    specRow(),
    ...countRows<Line>((line) => money.followAmount(line, 'scanAmount')),
    assistRow,
  ],
  leave: (line) => refuseZero(line, 'scanAmount', '数量不能为0!'),
}

/** Returns a function that reads the line for a code in one of the bill's warehouses. */
export const readLine =
  ({ header }: Bill, houseId?: string) =>
  (code: string) =>
    readCode<Line>(code, { shopId: header.shopDTO?.id, query: { houseId, billType: 30 } })

export function searchBill(bill: Bill): Promise<Line[]> {
  return searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    canDelete: true,
    ticked: false,
    disabled: isSearchClosed(bill),
    codes: {
      way: 'single',
      place: ({ name }) => `出库仓库：${name}`,
      async take(code, { house, lines }) {
        const scanned = await readLine(bill, house.id)(code)
        await joinCode<Line>(
          lines.filter((line) => houseOf(line)?.id === house.id),
          scanned,
          {
            amount,
            locks: weighedLocks,
            missing: '当前仓库无此品项！',
            anyBatchIfEmpty: true,
            follow: (line) => money.changeAmount(line),
          },
        )
      },
    },
  })
}
