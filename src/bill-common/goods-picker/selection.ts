import { newLineKey } from '@/core/pure/keys'
import { readNumber } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import type { LineLocks } from '../line-list/lineLocks'
import { completeGoods, isLive, type BillLine } from '../lines'

export interface SelectionRules<Line extends BillLine> {
  amount: keyof Line & string
  /** Whether a saved line may be set to 0. It is deleted then; otherwise it goes back to 1. */
  mayDelete: () => boolean
  /** Hold for the lines that the bill had. One that has to stay keeps its amount. */
  locks?: LineLocks<Line>
  /** Whether a row stands for a line, where that takes more than the same goods. */
  isSame?: (line: Line, row: Line) => boolean
  /**
   * Goods of which the bill holds only a removed line get that line back, not a second one, with prices and unit as
   * they are now. A function makes its row out of a copy of the line and the server's row in another way.
   */
  revives?: boolean | ((removed: Line, row: Line) => Line)
  /** After each key, and when an amount of 0 had to become 1. */
  changeAmount?: (row: Line) => unknown
  /** Carries the amount through the line, each time that the row is filed. */
  settle?: (row: Line) => unknown
  /** Gives a line of the bill the form of the rows. */
  takeIn?: (line: Line) => Line
  /** What a filed row changes in the other picked lines, such as goods that come with it. */
  changeOthers?: (lines: Line[], row: Line) => unknown
  /** Fields in which the server's row holds for a line that the bill has too, such as limits. */
  freshFields?: readonly (keyof Line)[]
  /** A picked line that is set back to 0 stays picked; otherwise it goes. */
  keepsZero?: boolean
  /** The goods have to be in the bill: whoever sees them there has picked them, at whatever amount. */
  isNeeded?: (row: Line) => boolean
}

const takeId = <Line extends BillLine>({ id, uuid }: Line, row: Line): Line => ({ ...row, id, uuid })

/**
 * The lines that a picker works on: a copy of the bill's. A row of the picker stands for one of them or
 * for a new one, and carries its key; whatever page or search brings the row, it is filed under that key.
 */
export function createSelection<Line extends BillLine>(given: readonly Line[], rules: SelectionRules<Line>) {
  const { amount, mayDelete, locks, isSame, revives, changeAmount, settle, changeOthers, keepsZero } = rules
  const { takeIn = (line: Line) => line, freshFields = [], isNeeded = () => false } = rules
  const lines = deepCopy([...given]).map(takeIn)
  const setAmount = (row: Line, value: unknown) => Object.assign(row, { [amount]: value })
  const heldLine = (row: Line) => {
    const ofGoods = lines.filter(
      (line) => line.goodsDTO?.id === row.goodsDTO?.id && (isSame?.(line, row) ?? true),
    )
    const itself = ofGoods.find(({ uuid }) => uuid === row.uuid)
    return itself ?? ofGoods.find(isLive) ?? (revives ? ofGoods[0] : undefined)
  }

  /**
   * The row for one of the lines, or for some goods: the first line that the bill has of them, or the
   * goods at the amount 0.
   */
  function rowFor(row: Line): Line {
    let held = heldLine(row)
    if (!held && isNeeded(row)) {
      held = setAmount({ ...row, uuid: newLineKey(), changeType: 'add' }, 0)
      settle?.(held)
      lines.push(held)
    }
    if (!held) return setAmount({ ...row, uuid: newLineKey() }, '0')
    if (!isLive(held) && isNeeded(row)) held.changeType = 'edit'
    const shown = deepCopy(held)
    setAmount(shown, readNumber(held[amount]))
    shown.goodsDTO = completeGoods(held, row)
    for (const field of freshFields) if (field in row) shown[field] = row[field]
    if (isLive(held)) return shown
    const revive = typeof revives === 'function' ? revives : takeId<Line>
    return setAmount(revives ? revive(shown, row) : shown, '0')
  }

  return {
    lines,
    rowFor,

    /** Takes over what was typed in a row. Tells why when a saved line had to stay. */
    file(row: Line): string | undefined {
      const value = readNumber(row[amount])
      const index = lines.findIndex(({ uuid }) => uuid === row.uuid)
      const held = lines[index]
      // Nothing comes back with a removed line whose row stays at 0.
      if (held && !isLive(held) && value === 0) return undefined
      const isEmptied = value === 0 && index >= 0 && !isNeeded(row)
      const lock = isEmptied && given.some(({ uuid }) => uuid === row.uuid) && locks?.removal?.(row)
      const refusal = lock || (isEmptied && row.id && !mayDelete() && '当前没有删除品项权限') || undefined
      setAmount(row, lock ? held?.[amount] : refusal ? 1 : value)
      if (refusal) changeAmount?.(row)
      settle?.(row)

      if (index < 0) {
        if (value > 0) lines.push(deepCopy(Object.assign(row, { changeType: 'add' })))
      } else if (row.id) {
        row.changeType = isEmptied && !refusal ? 'del' : 'edit'
        lines[index] = deepCopy(row)
      } else if (isEmptied && !refusal && !keepsZero) {
        lines.splice(index, 1)
      } else {
        lines[index] = deepCopy(row)
      }
      changeOthers?.(lines, row)
      return refusal
    },
  }
}
