import { $qyCalculation } from '@/core/state/calculation'
import { moneyRows } from '@/bill-common/cloud/moneyRows'
import { outBoundCell } from '@/bill-common/cloud/outBoundCell'
import type { CellDefinition } from '@/bill-common/line-list/cell'
import { editLine } from '@/bill-common/line-list/linePopups'
import { show, type Row } from '@/ui/rows/rows'
import { salesOutBill4cld, type Bill, type Line } from './family'

export const calculation = $qyCalculation('salesOutBill4cld')

/** A row with a cost, which needs a right. Sales prices are visible to everyone. */
const cost = (label: string, text: (line: Line) => unknown): Row<Line> => ({
  ...show(label, text),
  shown: () => salesOutBill4cld.can('seeCostPriceMoney'),
})
const { price, rate, gift } = moneyRows<Line>(calculation, {
  seesMoney: () => true,
  canPrice: ({ canChangePriceFlag }) => Boolean(canChangePriceFlag),
  canTax: ({ canChangeTaxFlag }) => Boolean(canChangeTaxFlag),
})

const editorRows: Row<Line>[] = [
  cost('成本单价', ({ costPrice }) => costPrice),
  cost('成本金额', ({ costMoney }) => costMoney),
  cost('含税成本单价', ({ includeTaxUnitPrice }) => includeTaxUnitPrice),
  cost('含税成本金额', ({ includeTaxMoney }) => includeTaxMoney),
  price('非税销售单价', 'price', 'changePrice'),
  show('非税销售金额', ({ outMoney }) => outMoney),
  show('规格', ({ goodsDTO }) => goodsDTO?.spec),
  rate,
  price('含税配送单价', 'taxPrice', 'changePriceWithTax'),
  show('含税配送金额', ({ outMoneyWithTax }) => outMoneyWithTax),
  show('税额', ({ taxOutMoney }) => taxOutMoney),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  gift,
  show('批次号', ({ batchCode }) => batchCode),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
]

const amounts = outBoundCell<Line>({ calculation, needsAmount: true })

/** The cell of a line in the bill. Popups use `lineCell`, which can't weigh. */
export const billCell = (bill: Bill): CellDefinition<Line> => ({
  ...amounts,
  edit: (line) => editLine(line, editorRows, !bill.isEditable('editor')),
})

export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  ...billCell(bill),
  weigh: undefined,
})
