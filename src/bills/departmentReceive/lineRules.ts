import { issueLossCell } from '@/bill-common/j4/issueLoss/issueLossCell'
import { editIssueLossLine } from '@/bill-common/j4/issueLoss/issueLossEditor'
import { issueLossMoney } from '@/bill-common/j4/issueLoss/issueLossMoney'
import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { findAllUnits } from '@/bill-common/j4/lookups'
import { convertAmounts } from '@/bill-common/j4/figures/otherUnit'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import type { CellDefinition } from '@/bill-common/line-list/cell'
import { fillHouse } from '@/bill-common/line-list/fillHouse'
import { chooseUnit, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import type { House, LineUnit } from '@/bill-common/lines'
import { userUrl } from '@/server'
import { findIssueUnits, housesOf } from './lookups'
import { houseOf, isQuick, type Bill, type Line } from './record'

/** Corrects a wrong unit: the amount keeps its number, while the stock is converted. */
function takeUnit(line: Line, unit: LineUnit): void {
  convertAmounts(line, unit, ['storeAmount'])
  issueLossMoney.takeUnit(line, unit)
}

interface CellOptions {
  /** True if the line editor is read-only. */
  isReadOnly?: () => boolean
  /** True while goods are scanned: shows the count beside the amount. */
  scans?: boolean
  findUnits?: (line: Line) => Promise<LineUnit[]>
}

/** The cell of a line, in the bill and in its popups. */
export const lineCell = (
  bill: Bill,
  {
    isReadOnly = () => !bill.isEditable('editor'),
    scans,
    findUnits = (line) => findIssueUnits(line, bill.header),
  }: CellOptions = {},
): CellDefinition<Line> =>
  issueLossCell({
    scans,
    edit: (line) => editIssueLossLine(line, isReadOnly()),
    fixedUnit: () => isQuick(bill.header),
    changeUnit: async (line) => takeUnit(line, await chooseUnit(line, findUnits)),
  })

/** Picks goods from one warehouse. */
function goodsPicker(bill: Bill, house: House): PickerDefinition<Line> {
  const { shopDTO, businessDate } = bill.header
  return j4Picker<Line>({
    amount: 'busUnitOutAmount',
    money: issueLossMoney,
    locks: lineCell(bill).locks,
    revives: true,
    tellsDeleted: true,
    assistIsAside: true,
    classesOf: shopDTO?.id,
    url: userUrl('/departmentreceivedetails', shopDTO?.id),
    m: 'getFullkcAmoutGoodslist',
    body: { inHouseId: house.id, orgId: shopDTO?.id, workDate: businessDate, type: 3, unitLimit: true },
    classField: 'goodsTypeId',
    findUnits: (row) => findIssueUnits(row, bill.header),
    changeUnit: takeUnit,
    handBack: (line) => ({
      ...line,
      outHouseDTO: line.outHouseDTO ?? house,
      additional: { ...line.additional, assistUnit: line.goodsDTO?.assistUnit },
    }),
  })
}

/** Lets the user pick goods and delete lines, warehouse by warehouse. */
export const pickLines = (bill: Bill): Promise<void> =>
  fillHouse(bill, {
    title: '编辑部门领用单明细',
    addText: '添加仓库',
    houseOf,
    cell: lineCell(bill),
    canDelete: true,
    lookup: housesOf(bill.header),
    picker: (house) => goodsPicker(bill, house),
  })

export function searchBill(bill: Bill): Promise<Line[]> {
  return searchLines(bill.lines, {
    cell: lineCell(bill, { findUnits: findAllUnits }),
    houseOf,
    disabled: isSearchClosed(bill),
    canDelete: true,
    ticked: false,
  })
}
