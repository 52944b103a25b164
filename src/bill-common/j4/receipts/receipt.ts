import { readNumber } from '@/core/pure/numbers'
import { callApi } from '@/server'
import { look, refreshBehind, type ActionRow } from '../../actions'
import type { Named } from '../../family'
import type { CellDefinition } from '../../line-list/cell'
import type { BillLine, House } from '../../lines'
import { issueGoods } from '../../quick-issue/issueGoods'
import { issueOnce } from '../../quick-issue/quickIssue'
import { round } from '../../round'
import type { BillPayload } from '../../payload'
import type { BillEditor } from '../../useBillEditor'
import type { J4Header } from '../j4Header'
import { j4LineMoney, type J4MoneyRules } from '../figures/j4LineMoney'
import type { WeighedLine } from '../lines/lineRows'

// The receipts of a store. The server makes these bills with all their lines; the store corrects the amounts.

export interface ReceiptHeader extends J4Header {
  rdcDTO?: Named
  supplierDTO?: Named
  orderDate?: number
  arriveDate?: number
  /** "1": the receipt has an order that was placed afterwards (补单). */
  openSupplement?: string
  /** How much of the goods has been issued, where the server says so: 0 none, 1 some, 2 all. */
  receiveState?: number
}

/** Received goods. An amount is text while the user is typing; prices and moneys keep all their decimals. */
export interface ReceiptLine extends BillLine, WeighedLine {
  inHouseDTO?: House | null
  /** The amount that was sent. */
  rawAmount?: number
  busUnitInAmount?: number | string
  price?: number
  taxPrice?: number
  /** Tax rate as a fraction. */
  tax?: number
  inMoney?: number
  inMoneyWithTax?: number | string
  taxInMoney?: number
  productDate?: number
  memo?: string
  receiveState?: number
  /** The scanner's count, until it is saved as the amount. */
  scanAmount?: number | string
  additional?: {
    assistUnit?: string
    assistUnitAmount?: number | string
    /** 1: the amount was counted by scanner. */
    redScan?: number
  } | null
}

/** A receipt as a list shows it. */
export interface ListedReceipt extends ReceiptHeader {
  id: string
  checked?: boolean
  taxMoney?: number
  /** Whether the received amount differs from the one that was sent. */
  difference?: boolean
}

export const houseOf = ({ inHouseDTO }: ReceiptLine) => inHouseDTO

/** The money rules of receipts: prices and moneys keep all decimals. Only the tax follows from rounded moneys. */
export function receiptMoney<Line extends ReceiptLine>(rules: J4MoneyRules<Line> = {}) {
  const money = j4LineMoney<Line>(
    {
      amount: 'busUnitInAmount',
      price: 'price',
      taxPrice: 'taxPrice',
      rate: 'tax',
      money: 'inMoney',
      moneyWithTax: 'inMoneyWithTax',
      taxMoney: 'taxInMoney',
    },
    {
      decimals: 'all',
      amounts: ['rawAmount'],
      ...rules,
      after(line, amount) {
        line.taxInMoney = round(round(line.inMoneyWithTax) - round(line.inMoney))
        rules.after?.(line, amount)
      },
    },
  )
  return {
    ...money,
    /** Runs after the price with tax was typed. On a gift, the price without tax has to be updated here. */
    changeTaxPrice(line: Line): void {
      money.edit(line, 'taxPrice')
      if (line.giftFlag) line.price = readNumber(line.taxPrice) / (1 + readNumber(line.tax))
    },
  }
}

export type ReceiptMoney<Line extends ReceiptLine> = ReturnType<typeof receiptMoney<Line>>

/** For `completeLines`: rounds the moneys before they are sent. */
export function roundMoneys(lines: readonly ReceiptLine[]): void {
  for (const line of lines) {
    line.inMoney = round(line.inMoney)
    line.taxInMoney = round(line.taxInMoney)
    line.inMoneyWithTax = round(line.inMoneyWithTax)
  }
}

/** For `sentContent`: the server accepts only edited lines for these bills. */
export const editsOnly = <Header extends object, Line extends BillLine>({
  detailAdd: _none,
  detailDel: _neither,
  detailMdf,
  ...header
}: BillPayload<Header, Line>): object => ({ ...header, detailMdf: detailMdf ?? [] })

type QuickAccess =
  'shopDirectInBill.quickAccess' | 'shopStraightInBill.quickAccess' | 'distributioninbills.quickAccess'

/** The button that issues received goods to a department. `operation` names the server operation behind it. */
export const quickIssue = <Header extends ReceiptHeader, Line extends ReceiptLine>(
  operation: QuickAccess,
  cellOf: (bill: BillEditor<Header, Line>) => CellDefinition<Line>,
): ActionRow<BillEditor<Header, Line>, 'quickAccess'> => ({
  text: '快速领用',
  type: 'info',
  right: 'quickAccess',
  shown: ({ billState }) => billState === 1,
  steps: [
    look,
    (bill) =>
      issueGoods(bill.lines, {
        shopId: bill.header.shopDTO?.id,
        houseOf,
        cell: cellOf(bill),
        issue: (order) =>
          issueOnce(bill, order, (sent) =>
            callApi<{ message?: string }>(operation, { data: { billId: bill.id, ...sent } }),
          ),
      }),
    refreshBehind,
  ],
})
