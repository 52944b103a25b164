import { assistAmountRow, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { grossMoneyRow } from '@/bill-common/j4/figures/grossMoneyRow'
import {
  arePricesFixed,
  houseOf,
  orderedAmountRow,
  orderMoney,
  type OrderedLine,
} from '@/bill-common/j4/orders/supplierOrder'
import { unlessZero, type CellDefinition } from '@/bill-common/line-list/cell'
import type { LineLocks } from '@/bill-common/line-list/lineLocks'
import { editLineCopy, searchLines } from '@/bill-common/line-list/linePopups'
import { show, showIf, type Row } from '@/ui/rows/rows'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { can, type Bill } from './record'

const locks: LineLocks<OrderedLine> = { amount: () => !can('editOrderAmount') }

const figure = showIf(can)

function editorRows(bill: Bill): Row<OrderedLine>[] {
  const rate = figure<OrderedLine>('税率', 'seeTax', ({ tax }) => taxText(tax))
  if (!arePricesFixed(bill.header) && can('editTax')) {
    rate.tap = async (line) => orderMoney.changeRate(line, await chooseTax(line.tax))
  }
  return [
    figure('非税单价', 'seePrice', ({ price }) => price),
    figure('非税金额', 'seeNoTaxMoney', ({ money }) => money),
    rate,
    figure('税额', 'seeTaxMoney', ({ taxMoney }) => taxMoney),
    {
      kind: 'number',
      label: '含税单价',
      field: 'taxPrice',
      shown: () => can('seePrice'),
      disabled: () => arePricesFixed(bill.header) || !can('editPrice'),
      change: (line) => orderMoney.edit(line, 'taxPrice'),
    },
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
    { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ]
}

/** The cell of a line, in the bill and in its search. */
export const lineCell = (bill: Bill): CellDefinition<OrderedLine> => ({
  locks,
  rows: [
    grossMoneyRow<OrderedLine>(orderMoney, 'moneyWithTax', {
      shown: () => can('seeWithTaxMoney'),
      locked: () => arePricesFixed(bill.header) || !can('editWithTaxMoney'),
    }),
    orderedAmountRow(bill, { locked: locks.amount }),
    assistAmountRow<OrderedLine>({ locked: locks.amount, change: orderMoney.changeAssist }),
  ],
  leave: needAmounts('busUnitAmount', '数量不能为0!'),
  // Without an amount, prices have nothing to apply to.
  edit: unlessZero('busUnitAmount', (line) =>
    editLineCopy(line, editorRows(bill), { disabled: !bill.isEditable('editor'), isBare: true }),
  ),
})

export const searchBill = (bill: Bill): Promise<OrderedLine[]> =>
  searchLines(bill.lines, {
    cell: lineCell(bill),
    houseOf,
    canDelete: true,
    disabled: !bill.isEditable('editor'),
  })
