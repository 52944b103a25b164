import { divide, readNumber } from '@/core/pure/numbers'
import { $qyCalculation } from '@/core/state/calculation'
import { moneyRows } from '@/bill-common/cloud/moneyRows'
import { outBoundCell } from '@/bill-common/cloud/outBoundCell'
import type { CellDefinition } from '@/bill-common/line-list/cell'
import { editLine } from '@/bill-common/line-list/linePopups'
import { show, type Row } from '@/ui/rows/rows'
import { distributionOutBill4cld, type Bill, type Line } from './family'

export const calculation = $qyCalculation('distributionOutBill4cld')

const { money, price, rate, gift } = moneyRows<Line>(calculation, {
  seesMoney: () => distributionOutBill4cld.can('seePriceMoney'),
  canPrice: ({ costDispatch, canChangePriceFlag }) => !costDispatch && Boolean(canChangePriceFlag),
  canTax: ({ costDispatch, canChangeTaxFlag }) => !costDispatch && Boolean(canChangeTaxFlag),
})

const editorRows: Row<Line>[] = [
  show('应发数量', ({ shouldDeliverAmount }) => shouldDeliverAmount || 0),
  money('成本单价', ({ costPrice }) => costPrice),
  money('成本金额', ({ costMoney }) => costMoney),
  { kind: 'switch', label: '成本价配送', field: 'costDispatch' },
  price('非税配送单价', 'price', 'changePrice'),
  money('非税配送金额', ({ outMoney }) => outMoney),
  show('规格', ({ goodsDTO }) => goodsDTO?.spec),
  rate,
  price('含税配送单价', 'taxPrice', 'changePriceWithTax'),
  money('含税配送金额', ({ outMoneyWithTax }) => outMoneyWithTax),
  money('税额', ({ taxOutMoney }) => taxOutMoney),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  gift,
  {
    ...show('批次号', ({ batchCode }: Line) => batchCode),
    clear: (line) => (line.batchCode = ''),
    canClear: ({ batchCode }) => Boolean(batchCode) && distributionOutBill4cld.can('editBatchCode'),
  },
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  show('称重异常', ({ shortageFlag }) => shortageFlag),
]

/** The cell of a line in popups. */
export function lineCell(bill: Bill): CellDefinition<Line> {
  const { rows, leave } = outBoundCell<Line>({ calculation })
  return {
    rows,
    leave,
    mark: ({ scanFlag }) => scanFlag === 1 && '已扫码',
    edit: (line) => editLine(line, editorRows, !bill.isEditable('editor')),
  }
}

/** The cell of a line in the bill. `stock` is the current stock in base units, by line key. */
export function billCell(bill: Bill, stock: ReadonlyMap<string, number>): CellDefinition<Line> {
  const { rows, weigh } = outBoundCell<Line>({
    calculation,
    fixedUnit: () => bill.header.createWay === 1,
  })
  return {
    ...lineCell(bill),
    rows: [
      ...rows,
      {
        label: '当前结存数量：',
        shown: ({ uuid }) => stock.has(uuid),
        text: ({ uuid, unitDTO }) =>
          `${divide(stock.get(uuid) ?? 0, readNumber(unitDTO?.value)) ?? 0} ${unitDTO?.name ?? ''}`,
      },
    ],
    weigh,
  }
}
