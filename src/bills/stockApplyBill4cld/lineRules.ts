import { readNumber } from '@/core/pure/numbers'
import { $qyCalculation } from '@/core/state/calculation'
import { findClasses } from '@/bill-common/cloud/cloudLookups'
import { appendedOnly } from '@/bill-common/cloud/appendedOnly'
import { amountRow, assistRow, leaveAmount } from '@/bill-common/cloud/inBoundCell'
import { goodsQuery, inBoundLinesOf, type DeliveredGoods } from '@/bill-common/cloud/inBoundLine'
import type { PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import { specRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLine } from '@/bill-common/line-list/linePopups'
import type { House } from '@/bill-common/lines'
import type { Row } from '@/ui/rows/rows'
import { callApi } from '@/server'
import { stockApplyBill4cld, type Bill, type Header, type Line } from './family'

const calculation = $qyCalculation('stockApplyBill4cld')

export const lineLocks = appendedOnly<Line>(({ entryFlag }) => Number(entryFlag) === 3)

const memoRow: Row<Line> = {
  kind: 'text',
  label: '备注',
  field: 'memo',
  placeholder: '请输入备注',
}

/** The cell of a line. The second amount is typed on its own and doesn't follow the first. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  locks: lineLocks,
  rows: [
    specRow('规格：'),
    amountRow({ changeUnit: async (line) => calculation.changeUnit(line, await chooseUnit(line)) }),
    assistRow,
  ],
  leave: leaveAmount(calculation),
  edit: (line) => editLine(line, [memoRow], !bill.isEditable()),
})

/** Picks goods that the centre may request for one warehouse. */
export const goodsPicker = (header: Header, house: House): PickerDefinition<Line> => ({
  amount: 'busUnitInAmount',
  mayDelete: () => stockApplyBill4cld.can('delDetail'),
  locks: lineLocks,
  findClasses: () => findClasses(),
  findRows: (query) =>
    callApi<DeliveredGoods[]>('stockApplyBill4cld.getItemByClass', undefined, {
      loading: query.loading,
      data: goodsQuery(query, header, house),
    }).then(inBoundLinesOf),
  changeAmount(row) {
    if (row.assistUnitFlag) row.inAssistAmount = readNumber(row.busUnitInAmount)
  },
  changeUnit: (row, unit) => calculation.changeUnit(row, unit),
  settle: (row) => calculation.changeAmount(row),
  handBack: (line) => ({ ...line, inHouseDTO: line.inHouseDTO ?? house }),
})
