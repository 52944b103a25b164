import { appendedOnly } from '@/bill-common/cloud/appendedOnly'
import { specRow, type CellDefinition } from '@/bill-common/line-list/cell'
import { editLine } from '@/bill-common/line-list/linePopups'
import { show, type Row, type ShowRow } from '@/bill-common/rows/rows'
import { unifyReturnBill4cld, type Bill, type Line } from './family'

const priced = (
  right: 'seeCostPriceMoney' | 'canSeeMoney',
  label: string,
  text: (line: Line) => unknown,
): ShowRow<Line> => ({ ...show(label, text), shown: () => unifyReturnBill4cld.can(right) })

const editorRows: Row<Line>[] = [
  show('门店入库数量', ({ parentAmount }) => parentAmount),
  show('规格', ({ goodsDTO }) => goodsDTO?.spec),
  priced('seeCostPriceMoney', '成本单价', ({ price }) => price),
  priced('seeCostPriceMoney', '成本金额', ({ inMoney }) => inMoney),
  priced('canSeeMoney', '非税配送单价', ({ sendPrice }) => sendPrice),
  priced('canSeeMoney', '非税配送金额', ({ sendMoney }) => sendMoney),
  priced('canSeeMoney', '税率', ({ sendTax }) => `${sendTax || 0}%`),
  priced('canSeeMoney', '含税配送单价', ({ sendPriceTax }) => sendPriceTax),
  priced('canSeeMoney', '含税配送金额', ({ sendMoneyWithTax }) => sendMoneyWithTax),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  show('批次号', ({ batchCode }) => batchCode),
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
]

/** Amounts and moneys are the server's; only the memo is the user's. */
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
