import { pickGoods } from '@/bill-common/goods-picker/pickGoods'
import { assistAmountRow, nameAssistUnit, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { j4LineMoney } from '@/bill-common/j4/figures/j4LineMoney'
import { j4Picker } from '@/bill-common/j4/lines/j4Picker'
import { findAllUnits } from '@/bill-common/j4/lookups'
import { usualAmount, unlessZero, type CellDefinition } from '@/bill-common/line-list/cell'
import { chooseUnit, editLineCopy, isSearchClosed, searchLines } from '@/bill-common/line-list/linePopups'
import { removeEmptied } from '@/bill-common/lines'
import { show, type Row } from '@/ui/rows/rows'
import { userUrl } from '@/server'
import type { Bill, Line } from './record'

const money = j4LineMoney<Line>(
  {
    amount: 'busUnitAmount',
    price: 'price',
    taxPrice: 'taxPrice',
    rate: 'tax',
    money: 'inMoney',
    moneyWithTax: 'inMoneyWithTax',
    taxMoney: 'taxInMoney',
  },
  { keepsNet: true, taxesNet: true },
)
export const { figures } = money

const editorRows: Row<Line>[] = [
  show('调出数量', ({ busUnitOutAmount }) => busUnitOutAmount),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
]

const amount = 'busUnitAmount'

/** The cell of a line, in the bill and its search. Without an amount, neither units nor line editor open. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  rows: [
    {
      ...usualAmount,
      field: amount,
      change: money.changeAmount,
      changeUnit: unlessZero(amount, async (line) =>
        money.changeUnit(line, await chooseUnit(line, findAllUnits)),
      ),
    },
    assistAmountRow<Line>({ change: money.changeAssist }),
  ],
  leave: needAmounts(amount, '调拨数量不能为0!'),
  edit: unlessZero(amount, (line) => editLineCopy(line, editorRows, { disabled: !bill.isEditable() })),
})

export const pickLines = (bill: Bill): Promise<Line[]> => {
  const { inShopDTO, inHouseDTO, outHouseDTO } = bill.header
  return pickGoods(
    bill.lines,
    j4Picker<Line>({
      amount,
      money,
      revives: true,
      classesOf: inHouseDTO?.id,
      url: userUrl('/shopmoveapplydetails', inShopDTO?.id),
      body: { inHouseId: inHouseDTO?.id, outHouseId: outHouseDTO?.id },
      classField: 'goodsSmallTypeId',
      findUnits: findAllUnits,
      handBack: nameAssistUnit,
    }),
  )
}

export const searchBill = (bill: Bill): Promise<Line[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    disabled: isSearchClosed(bill),
    canDelete: true,
    remove: removeEmptied('busUnitAmount'),
  })
