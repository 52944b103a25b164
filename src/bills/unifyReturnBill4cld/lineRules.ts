import { appendedOnly } from '@/bill-common/cloud/appendedOnly'
import { specRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { editLine } from '@/bill-common/line-list/linePopups'
import { show, showIf, type Row } from '@/ui/rows/rows'
import { unifyReturnBill4cld, type Bill, type Line } from './family'

const figure = showIf(unifyReturnBill4cld.can)

const editorRows: Row<Line>[] = [
  show('门店入库数量', ({ parentAmount }) => parentAmount),
  show('规格', ({ goodsDTO }) => goodsDTO?.spec),
  figure('成本单价', 'seeCostPriceMoney', ({ price }) => price),
  figure('成本金额', 'seeCostPriceMoney', ({ inMoney }) => inMoney),
  figure('非税配送单价', 'canSeeMoney', ({ sendPrice }) => sendPrice),
  figure('非税配送金额', 'canSeeMoney', ({ sendMoney }) => sendMoney),
  figure('税率', 'canSeeMoney', ({ sendTax }) => `${sendTax || 0}%`),
  figure('含税配送单价', 'canSeeMoney', ({ sendPriceTax }) => sendPriceTax),
  figure('含税配送金额', 'canSeeMoney', ({ sendMoneyWithTax }) => sendMoneyWithTax),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  show('批次号', ({ batchCode }) => batchCode),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
]

/** The cell of a line. Amounts and money come from the server; users can change only the memo. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  locks: appendedOnly(({ father }) => father),
  rows: [
    specRow('规格：'),
    {
      label: '数量：',
      text: ({ busUnitInAmount, unitDTO }) => `${busUnitInAmount ?? ''} ${unitDTO?.name ?? ''}`,
    },
    {
      label: '辅助数量：',
      text: ({ inAssistAmount, assistUnit }) => `${inAssistAmount ?? ''} ${assistUnit}`,
      shown: ({ assistUnit }) => Boolean(assistUnit),
    },
  ],
  edit: (line) => editLine(line, editorRows, !bill.isEditable()),
})
