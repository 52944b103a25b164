import type { CloudLineCalculator } from '@/core/state/calculation'
import type { BillLine } from '../lines'
import { show, type Row, type ShowRow } from '@/ui/rows/rows'
import { chooseTax, taxText } from '../taxes'

interface PricedLine extends BillLine {
  /** Tax rate as a fraction. */
  tax?: number
}

type Edited = 'changePrice' | 'changePriceWithTax' | 'changeMoney' | 'changeMoneyWithTax'

interface MoneyRules<Line> {
  seesMoney: () => boolean
  /** Whether the user may change the line's prices and moneys. On gifts they are always locked. */
  canPrice: (line: Line) => boolean
  canTax: (line: Line) => boolean
}

/** The line editor's rows for prices, moneys, tax rate and gift. Each edit updates the line's other figures. */
export function moneyRows<Line extends PricedLine>(
  calculation: CloudLineCalculator,
  { seesMoney, canPrice, canTax }: MoneyRules<Line>,
) {
  const money = (label: string, text: (line: Line) => unknown): ShowRow<Line> => ({
    ...show(label, text),
    shown: seesMoney,
  })

  return {
    /** Returns a row that only shows a figure. */
    money,

    /** Returns a row for typing a price or a money: `price('非税单价', 'price', 'changePrice')`. */
    price: (label: string, field: keyof Line & string, edited: Edited): Row<Line> => ({
      kind: 'number',
      label,
      field,
      decimals: 'money',
      shown: seesMoney,
      disabled: (line) => Boolean(line.giftFlag) || !canPrice(line),
      change: (line) => calculation[edited](line),
    }),

    /** A locked rate looks like one that can be changed, but ignores taps. */
    rate: {
      ...money('税率', ({ tax }) => taxText(tax)),
      async tap(line) {
        if (!canTax(line)) return
        line.tax = await chooseTax(line.tax)
        calculation.changeTaxes(line)
      },
    } satisfies ShowRow<Line>,

    gift: {
      kind: 'switch',
      label: '赠送',
      field: 'giftFlag',
      change: (line) => calculation.giftChange(line),
    } satisfies Row<Line>,
  }
}
