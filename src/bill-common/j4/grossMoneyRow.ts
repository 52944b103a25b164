import type { AmountRow } from '../line-list/cell'
import type { BillLine } from '../lines'

interface GrossMoney<Line> {
  edit(line: Line, figure: 'moneyWithTax'): void
}

/** What a line costs with its tax, to be typed in the cell. A gift costs nothing, whatever is typed. */
export const grossMoneyRow = <Line extends BillLine>(
  money: GrossMoney<Line>,
  field: keyof Line & string,
  { locked, ...more }: Pick<AmountRow<Line>, 'shown' | 'rounds'> & { locked: (line: Line) => boolean },
): AmountRow<Line> => ({
  label: '含税金额：￥',
  field,
  locked: (line) => Boolean(line.giftFlag) || locked(line),
  change: (line) => money.edit(line, 'moneyWithTax'),
  ...more,
})
