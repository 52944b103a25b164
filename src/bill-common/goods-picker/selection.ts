import { newLineKey } from '@/core/pure/keys'
import { readNumber } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import type { StayRule } from '../line-list/staying'
import { isLive, type BillLine } from '../lines'

export interface SelectionRules<Line extends BillLine> {
  amount: keyof Line & string
  /** Whether a saved line may be set to 0. It is deleted then; otherwise it goes back to 1. */
  mayDelete: () => boolean
  /** Says why a saved line can't be set to 0, whatever the user may do. */
  stays?: StayRule<Line>
  /** Goods of which the bill holds only a removed line get that line back, not a second one. */
  revives?: boolean
  /** After each key, and when an amount of 0 had to become 1. */
  changeAmount?: (row: Line) => unknown
  /** Carries the amount through the line, each time that the row is filed. */
  settle?: (row: Line) => unknown
  /** A picked line that is set back to 0 stays picked; otherwise it goes. */
  keepsZero?: boolean
}

/**
 * The lines that a picker works on: a copy of the bill's. A row of the picker stands for one of them or
 * for a new one, and carries its key; whatever page or search brings the row, it is filed under that key.
 */
export function createSelection<Line extends BillLine>(given: readonly Line[], rules: SelectionRules<Line>) {
  const lines = deepCopy([...given])
  const { amount, mayDelete, stays, revives, changeAmount, settle, keepsZero } = rules
  const setAmount = (row: Line, value: unknown) => Object.assign(row, { [amount]: value })
  const heldLine = ({ uuid, goodsDTO }: Line) => {
    const ofGoods = lines.filter((line) => line.goodsDTO?.id === goodsDTO?.id)
    const itself = ofGoods.find((line) => line.uuid === uuid)
    return itself ?? ofGoods.find(isLive) ?? (revives ? ofGoods[0] : undefined)
  }

  /**
   * The row for one of the lines, or for some goods: the first line that the bill has of them, or the
   * goods at the amount 0.
   */
  function rowFor(row: Line): Line {
    const held = heldLine(row)
    if (!held) return setAmount({ ...row, uuid: newLineKey() }, '0')
    const shown = deepCopy(held)
    return isLive(held) ? shown : setAmount(shown, '0')
  }

  return {
    lines,
    rowFor,

    /** Takes over what was typed in a row. Tells false when a saved line had to stay, with the amount 1. */
    file(row: Line): boolean {
      const value = readNumber(row[amount])
      const index = lines.findIndex(({ uuid }) => uuid === row.uuid)
      const isEmptied = value === 0 && index >= 0 && Boolean(row.id)
      const isRefused = isEmptied && Boolean(!mayDelete() || stays?.(row))
      setAmount(row, isRefused ? 1 : value)
      if (isRefused) changeAmount?.(row)
      settle?.(row)

      if (index < 0) {
        if (value > 0) lines.push(deepCopy(Object.assign(row, { changeType: 'add' })))
      } else if (row.id) {
        row.changeType = isEmptied && !isRefused ? 'del' : 'edit'
        lines[index] = deepCopy(row)
      } else if (value === 0 && !keepsZero) {
        lines.splice(index, 1)
      } else {
        lines[index] = deepCopy(row)
      }
      return !isRefused
    },
  }
}
