import { readNumber } from '@/core/pure/numbers'
import { assistAmountRow, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { grossMoneyRow } from '@/bill-common/j4/figures/grossMoneyRow'
import { j4LineMoney, sentMoneyFields } from '@/bill-common/j4/figures/j4LineMoney'
import { scaleRows } from '@/bill-common/j4/lines/lineRows'
import { isWeighed } from '@/bill-common/j4/lines/weighedLocks'
import { usualAmount, type CellDefinition } from '@/bill-common/line-list/cell'
import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { editLineCopy, searchLines } from '@/bill-common/line-list/linePopups'
import { lackOf } from '@/bill-common/round'
import { show, type Row } from '@/ui/rows/rows'
import { joinCode, readCode } from '@/bill-common/scan/codes'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { can, type Bill, type Line } from './record'

/** The type of a shipment in requests. */
const BILL_TYPE = 36

/** The sender's cost. Only the server calculates it, so a change of the amount leaves it alone. */
const cost = {
  ...j4LineMoney<Line>(
    {
      amount: 'busUnitOutAmount',
      price: 'costPrice',
      taxPrice: 'costTaxPrice',
      money: 'outMoney',
      moneyWithTax: 'outMoneyWithTax',
    },
    { decimals: 'all', priceDecimals: 'amount', paysGifts: true },
  ),
  followAmount: (): void => {},
}

const money = j4LineMoney<Line>(sentMoneyFields, { pricesGifts: true, cost })

export const { read: prepareLine, figures } = money

const editorRows: Row<Line>[] = [
  show('申请数量', ({ busUnitApplyAmount }) => busUnitApplyAmount),
  // Empty for goods that the sender has added: they have no requested amount.
  show('差异数量', ({ busUnitApplyAmount, busUnitOutAmount }) =>
    lackOf(busUnitApplyAmount, busUnitOutAmount),
  ),
  show('成本单价', ({ costPrice }) => costPrice),
  show('非税成本金额', ({ outMoney }) => outMoney),
  show('成本税率', ({ tax }) => taxText(tax)),
  show('含税成本单价', ({ costTaxPrice }) => costTaxPrice),
  show('含税成本金额', ({ outMoneyWithTax }) => outMoneyWithTax),
  show('成本税额', ({ taxOutMoney }) => taxOutMoney),
  show('调拨单价', ({ price }) => price),
  show('调拨非税金额', ({ sendMoney }) => sendMoney),
  {
    ...show<Line>('调拨税率', ({ sendTaxes }) => taxText(sendTaxes)),
    async tap(line) {
      if (can('editTax')) money.changeRate(line, await chooseTax(line.sendTaxes))
    },
  },
  {
    kind: 'number',
    label: '调拨含税单价',
    field: 'taxPrice',
    disabled: ({ busUnitOutAmount }) => !can('editPrice') || readNumber(busUnitOutAmount) === 0,
    change: (line) => money.edit(line, 'taxPrice'),
  },
  show('调拨税额', ({ sendTaxMoney }) => sendTaxMoney),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  show('品项类型', ({ goodsDTO }) => goodsDTO?.styleName),
  show('批次号', ({ batchCode }) => batchCode),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ...scaleRows,
]

const locks: LineLocks<Line> = {
  amount: (line) => isWeighed(line) || !can('editAmount'),
}
const isLocked = (line: Line) => Boolean(locks.amount?.(line))

export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  locks,
  rows: [
    { label: '编号：', text: ({ goodsDTO }) => goodsDTO?.code },
    grossMoneyRow<Line>(money, 'sendMoneyWithTax', { locked: () => !can('editTaxMoney') }),
    {
      ...usualAmount,
      field: 'busUnitOutAmount',
      locked: isLocked,
      change: money.changeAmount,
    },
    assistAmountRow<Line>({ locked: isLocked, change: money.changeAssist }),
  ],
  leave: needAmounts('busUnitOutAmount', '数量不能为0!'),
  edit: (line) => editLineCopy(line, editorRows, { disabled: !bill.isEditable(), isBare: true }),
})

/** Finds lines to edit, and takes over the amounts of scanned codes. */
export function searchBill(bill: Bill): Promise<Line[]> {
  const { outShopDTO, outHouseDTO } = bill.header
  const missing = '当前仓库无此品项！'

  return searchLines(bill.lines, {
    cell: lineCell(bill),
    disabled: !bill.isEditable(),
    ticked: false,
    codes: {
      way: 'single',
      house: outHouseDTO ?? {},
      place: ({ name }) => `出库仓库：${name}`,
      async take(code, { lines }) {
        const query = { billType: BILL_TYPE, houseId: outHouseDTO?.id }
        const scanned = await readCode<Line>(code, { shopId: outShopDTO?.id, query })
        await joinCode(lines, scanned, {
          locks,
          amount: 'busUnitOutAmount',
          scannedAmount: 'busUnitApplyAmount',
          missing,
          follow: (line) => money.changeAmount(line),
        })
      },
    },
  })
}
