import { inEdition } from '@/bill-common/editions'
import { assistAmountRow, needAmounts } from '@/bill-common/j4/figures/assistAmount'
import { grossMoneyRow } from '@/bill-common/j4/figures/grossMoneyRow'
import { scalePictureRows, weightRowsWith } from '@/bill-common/j4/lines/lineRows'
import { outAmountRow } from '@/bill-common/j4/lines/outAmountRow'
import { isWeighed, weighedLocks } from '@/bill-common/j4/lines/weighedLocks'
import type { CellDefinition } from '@/bill-common/line-list/cell'
import { editLineCopy } from '@/bill-common/line-list/linePopups'
import { show, type Row } from '@/ui/rows/rows'
import { roundMoney } from '@/bill-common/round'
import { chooseTax, taxText } from '@/bill-common/taxes'
import { fineMoney, money } from './lineMoney'
import { can, type Bill, type Line } from './record'

export const amount = 'busUnitOutAmount'

/** False for an empty field, so that the unit stays open while the user types. */
const hasNoAmount = (line: Line) => line[amount] === 0

const farmLabels: Partial<Record<string, string>> = { '0': '农产品', '1': '特殊农产品', '2': '特殊农产品' }

const editorRows = ({ header }: Bill): Row<Line>[] => [
  show('订货数量', ({ outOrderAmount }) => outOrderAmount),
  show('单位', ({ unitDTO }) => unitDTO?.name),
  show('非税单价', ({ price }) => price),
  show('非税金额', ({ sendMoney }) => sendMoney),
  {
    ...show<Line>('税率', ({ sendTaxes }) => taxText(sendTaxes)),
    async tap(line) {
      if (can('editTax')) fineMoney.changeRate(line, await chooseTax(line.sendTaxes))
    },
  },
  show('税额', ({ sendTaxMoney }) => sendTaxMoney),
  show('成本单价', ({ costPrice }) => costPrice),
  show('成本金额', ({ outMoney }) => outMoney),
  show('批次号', ({ batchCode }) => batchCode),
  show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  show('品项类型', ({ goodsDTO }) => goodsDTO?.styleName),
  {
    kind: 'switch',
    label: '赠送',
    field: 'giftFlag',
    disabled: () => !can('editGive'),
    change: money.changeGift,
  },
  {
    ...show<Line>('农产品标记', ({ additional }) => farmLabels[additional?.cropsSign ?? ''] ?? '否'),
    shown: ({ additional }) => Boolean(additional) && inEdition('ED_ELDER') && header.billState === 1,
  },
  { kind: 'text', label: '备注', field: 'memo', placeholder: '请输入备注' },
  ...weightRowsWith(roundMoney),
  ...scalePictureRows,
]

export const moneyRow = grossMoneyRow<Line>(money, 'sendMoneyWithTax', {
  locked: (line) => hasNoAmount(line) || !can('editWithTaxMoney'),
})

export const assistRow = assistAmountRow<Line>({ locked: isWeighed, change: money.changeAssist })

/** The cell of a line, in the bill and in its search. */
export const lineCell = (bill: Bill): CellDefinition<Line> => ({
  locks: weighedLocks,
  rows: [moneyRow, outAmountRow(money, { fixedUnit: hasNoAmount, freeUnit: true }), assistRow],
  leave: needAmounts(amount, '数量不能为0!'),
  edit: (line) =>
    editLineCopy(line, editorRows(bill), { disabled: !bill.isEditable('editor'), isBare: true }),
})
