import type { CloudLineCalculator } from '@/core/state/calculation'
import type { BillLine } from '../lines'
import { show, type Row, type ShowRow } from '../rows/rows'
import { chooseTax, taxText } from '../taxes'

interface PricedLine extends BillLine {
  /** The rate as a fraction. */
  tax?: number
}

type Edited = 'changePrice' | 'changePriceWithTax' | 'changeMoney' | 'changeMoneyWithTax'

interface MoneyRules<Line> {
  seesMoney: () => boolean
  /** Whether the line's prices and moneys may be changed. A gift has neither. */
  canPrice: (line: Line) => boolean
  canTax: (line: Line) => boolean
}

/** The rows of prices, moneys, rate and gift of a line editor. Each edit is carried through the line. */
export function moneyRows<Line extends PricedLine>(
  calculation: CloudLineCalculator,
  { seesMoney, canPrice, canTax }: MoneyRules<Line>,
) {
  const money = (label: string, text: (line: Line) => unknown): ShowRow<Line> => ({
    ...show(label, text),
    shown: seesMoney,
  })

  return {
    /** Only shows a figure. */
    money,

    /** A price or a money to type: `price('非税单价', 'price', 'changePrice')`. */
    price: (label: string, field: keyof Line & string, edited: Edited): Row<Line> => ({
      kind: 'number',
      label,
      field,
      decimals: 'money',
      shown: seesMoney,
      disabled: (line) => Boolean(line.giftFlag) || !canPrice(line),
      change: (line) => calculation[edited](line),
    }),

    /** One that has to stay looks like those that can be changed. */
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
