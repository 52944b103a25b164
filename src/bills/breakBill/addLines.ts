import { refuseFor, runSteps } from '@/bill-common/actions'
import { pickGoods } from '@/bill-common/goods-picker/pickGoods'
import { issueLossMoney } from '@/bill-common/j4/issueLossMoney'
import { stockHouses, stockPicker } from '@/bill-common/j4/stockPicker'
import { fillHouse } from '@/bill-common/line-list/fillHouse'
import { replaceHouse, type House } from '@/bill-common/lines'
import { whileOnTop } from '@/bill-common/popups/popups'
import { refuse } from '@/bill-common/refuse'
import { readPlainCode } from '@/bill-common/scan/codes'
import { lineCell } from './lineRules'
import { houseOf, isOn, type LossBill, type LossHeader, type LossLine } from './record'

/** Before goods, BOMs or dishes are chosen. */
export const checkHeader = refuseFor<LossHeader>([
  { applies: ({ businessDate }) => !businessDate, message: '请先选择业务日期!' },
  { applies: ({ shopDTO }) => !shopDTO?.id, message: '请先选择出库机构!' },
  {
    applies: ({ businessTypeDTO }) => isOn('isBillType') && !businessTypeDTO?.id,
    message: '请先选择单据类型!',
  },
])

/** Lets the user pick goods, at once where the organisation has a single warehouse. */
export async function addLines(bill: LossBill): Promise<void> {
  await runSteps(bill, [checkHeader])
  const { shopDTO, businessDate } = bill.header
  const shopId = shopDTO?.id
  const lookup = stockHouses(shopId)
  const picker = (house: House) =>
    stockPicker<LossLine>({
      shopId,
      businessDate,
      house,
      money: issueLossMoney,
      readCode: (code) => readPlainCode(code, { shopId, query: { houseId: house.id } }),
    })

  const [house, another] = await whileOnTop(lookup.find(null, { start: 0, size: 50 }))
  if (!house) refuse('该机构没有仓库，不能新增!', 'fail')
  if (another) {
    bill.lines = await fillHouse(bill.lines, {
      title: '编辑报损单明细',
      addText: '添加仓库',
      houseOf,
      cell: lineCell(bill),
      canDelete: true,
      lookup,
      picker,
    })
    return
  }
  const held = bill.lines.filter((line) => houseOf(line)?.id === house.id)
  bill.lines = replaceHouse(bill.lines, houseOf, house, await pickGoods(held, picker(house)))
}
