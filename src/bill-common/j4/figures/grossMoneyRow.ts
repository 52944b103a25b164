import type { AmountRow } from '../../line-list/cell'
import type { BillLine } from '../../lines'

interface GrossMoney<Line> {
  edit(line: Line, figure: 'moneyWithTax'): void
}

/** The cell row for a line's money with tax. It is locked on gifts, which cost nothing. */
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
