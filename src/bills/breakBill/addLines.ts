import { refuseWhileOpen, runSteps } from '@/bill-common/actions'
import { issueLossMoney } from '@/bill-common/j4/issueLoss/issueLossMoney'
import { stockHouses, stockPicker } from '@/bill-common/j4/lines/stockPicker'
import { addByHouse } from '@/bill-common/line-list/fillHouse'
import { readPlainCode } from '@/bill-common/scan/codes'
import { lineCell } from './lineRules'
import { houseOf, isOn, type Bill, type Header, type Line } from './record'

/** Checks the header before goods, BOMs or dishes are chosen. */
export const checkHeader = refuseWhileOpen<Header>([
  { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!' },
  { applies: ({ shopDTO }) => !shopDTO?.id, message: '请先选择出库机构!' },
  {
    applies: ({ businessTypeDTO }) => isOn('isBillType') && !businessTypeDTO?.id,
    message: '请先选择单据类型!',
  },
])

/** Lets the user pick goods by warehouse. An organisation with a single warehouse skips the choice of one. */
export async function addLines(bill: Bill): Promise<void> {
  await runSteps(bill, [checkHeader])
  const { shopDTO, businessDate } = bill.header
  const shopId = shopDTO?.id
  await addByHouse(bill, {
    title: '编辑报损单明细',
    addText: '添加仓库',
    houseOf,
    cell: lineCell(bill),
    canDelete: true,
    lookup: stockHouses(shopId),
    picker: (house) =>
      stockPicker<Line>({
        shopId,
        businessDate,
        house,
        money: issueLossMoney,
        readCode: (code) => readPlainCode(code, { shopId, query: { houseId: house.id } }),
      }),
  })
}
