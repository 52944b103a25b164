import { readNumber } from '@/core/pure/numbers'
import type { BillFunction } from '@/core/pure/permissionTables'
import { $qySysAuth } from '@/core/state/auth'
import { $qyToast } from '@/ui/messages'
import { assistAmountRow } from '../figures/assistAmount'
import { grossMoneyRow } from '../figures/grossMoneyRow'
import { usualAmount, type AmountRow } from '../../line-list/cell'
import type { LineLocks } from '../../line-list/lineLocks'
import { dateRow, show, showIf, type DateRow, type Row, type ShowRow } from '@/ui/rows/rows'
import { lackOf, round } from '../../round'
import { chooseTax, taxText } from '../../taxes'
import type { ReceiptHeader, ReceiptLine, ReceiptMoney } from './receipt'

// Rows that the receipts of a store share: in the header card, in a line's cell and in the line editor.

const weighingStates = ['未称重', '待称重', '称重中', '已称重']

export const weighingRow: Row<ReceiptHeader> = show(
  '称重状态',
  ({ weightState }) => weighingStates[weightState ?? -1],
)

export const isSupplementShown = () => $qySysAuth('shopOrderBill.sysOrderBillSupplement')

export const supplementRow: Row<Pick<ReceiptHeader, 'openSupplement'>> = {
  ...show<Pick<ReceiptHeader, 'openSupplement'>>('补单标识', ({ openSupplement }) =>
    openSupplement === '1' ? '补单' : '非补单',
  ),
  shown: isSupplementShown,
}

interface SwitchedDate extends Pick<DateRow<ReceiptHeader>, 'label' | 'type'> {
  /** Whether the user may change the date at all. */
  isOn: () => boolean
  isOpen: (header: ReceiptHeader) => boolean
  /** Whether the row shows an arrow, as a sign that it can be tapped. */
  invites: (header: ReceiptHeader) => boolean
  text?: ShowRow<ReceiptHeader>['text']
}

/** A business date that a right may lock. Tapping a locked date tells the user about it, even on read-only bills. */
export function switchedDateRow({
  isOn,
  isOpen,
  invites,
  text,
  ...date
}: SwitchedDate): ShowRow<ReceiptHeader> {
  const row = dateRow<ReceiptHeader>({ ...date, field: 'businessDate' })
  return {
    ...row,
    text: text ?? row.text,
    alwaysOn: true,
    isPlain: (header) => !invites(header),
    tap(header) {
      if (!isOn()) return $qyToast.top('当前没有修改业务日期权限!')
      if (isOpen(header)) return row.tap?.(header)
    },
  }
}

const hasNoAmount = ({ busUnitInAmount }: ReceiptLine) => readNumber(busUnitInAmount) === 0

/** Both kinds of receipts share the names of some functions; other names differ. */
type ReceiptFunction = BillFunction<'shopDirectInBill' | 'shopStraightInBill'>

interface CellRules<Line extends ReceiptLine> {
  can(code: ReceiptFunction): boolean
  money: ReceiptMoney<Line>
  locks: LineLocks<Line>
}

/** The cell rows for the money with tax, the amount and the second amount. */
export function receiptCellRows<Line extends ReceiptLine>({ can, money, locks }: CellRules<Line>) {
  const gross = grossMoneyRow<Line>(money, 'inMoneyWithTax', {
    rounds: true,
    shown: () => can('seeWithTaxMoney'),
    locked: (line) => !can('editWithTaxMoney') || hasNoAmount(line),
  })
  const amount: AmountRow<Line> = {
    ...usualAmount,
    field: 'busUnitInAmount',
    locked: locks.amount,
    change: money.changeAmount,
  }
  return {
    gross,
    amount,
    assist: assistAmountRow<Line>({ locked: locks.amount, change: money.changeAssist }),
  }
}

/** Returns how much of the sent amount is missing; undefined where the server doesn't say what was sent. */
export const differenceOf = ({ rawAmount, busUnitInAmount }: ReceiptLine): number | undefined =>
  lackOf(rawAmount, busUnitInAmount)

interface EditorRules<Line extends ReceiptLine> {
  can(code: ReceiptFunction): boolean
  /** The functions that show the figures and open the price for editing; each kind of receipt has its own. */
  rights: Record<'price' | 'taxPrice' | 'rate' | 'editPrice', ReceiptFunction>
  money: ReceiptMoney<Line>
  changeRate: (line: Line, rate: number) => void
  difference?: (line: Line) => unknown
}

/** The rows of the line editor: amounts, prices, moneys and production date. */
export function receiptEditorRows<Line extends ReceiptLine>({
  can,
  rights,
  money,
  changeRate,
  difference = differenceOf,
}: EditorRules<Line>): Row<Line>[] {
  const figure = showIf(can)

  return [
    show('入库数量', ({ busUnitInAmount }) => busUnitInAmount),
    show('差异数量', difference),
    figure('非税单价', rights.price, ({ price }) => round(price)),
    figure('非税金额', 'seeNoTaxMoney', ({ inMoney }) => round(inMoney)),
    {
      ...figure<Line>('税率', rights.rate, ({ tax }) => taxText(tax)),
      async tap(line) {
        if (hasNoAmount(line)) return
        if (!can('ediTax')) return $qyToast.top('当前没有修改税率的权限!')
        changeRate(line, await chooseTax(line.tax))
      },
    },
    figure('税额', 'seeTaxMoney', ({ taxInMoney }) => round(taxInMoney)),
    {
      kind: 'number',
      label: '含税单价',
      field: 'taxPrice',
      rounds: true,
      shown: () => can(rights.taxPrice),
      disabled: (line) => !can(rights.editPrice) || hasNoAmount(line),
      change: money.changeTaxPrice,
    },
    dateRow<ReceiptLine>({ label: '生产日期', field: 'productDate' }),
    show('品项编号', ({ goodsDTO }) => goodsDTO?.code),
  ]
}

export const lineMemoRow: Row<Pick<ReceiptLine, 'memo'>> = {
  kind: 'text',
  label: '备注',
  field: 'memo',
  placeholder: '请输入备注',
}
