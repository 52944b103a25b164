import { findHouses } from '@/bill-common/j4/lookups'
import { editHouses } from '@/bill-common/line-list/linePopups'
import type { House } from '@/bill-common/lines'
import { lineCell } from './lineCell'
import { can, houseOf, type Bill, type Line } from './record'

/** Edits a copy of the lines by warehouse. `fill` adds lines to the warehouse that the user chooses. */
export async function editByHouse(
  bill: Bill,
  fill: (house: House, lines: Line[]) => Promise<Line[]>,
): Promise<Line[]> {
  const { lines } = await editHouses(bill.lines, {
    title: '编辑入库单明细',
    addText: '添加仓库',
    houseOf,
    cell: lineCell(bill),
    canDelete: can('delDetail'),
    lookup: { title: '仓库检索', find: (keyword) => findHouses(keyword, bill.header.shopDTO?.id) },
    offersNewOnly: true,
    fill,
  })
  return lines
}
