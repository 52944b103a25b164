import { newLineKey } from '@/core/pure/keys'
import { readNumber } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import type { LineLocks } from '../line-list/lineLocks'
import { completeGoods, isLive, type BillLine } from '../lines'

export interface SelectionRules<Line extends BillLine> {
  amount: keyof Line & string
  /** Whether the user may delete a saved line by setting it to 0; otherwise its amount becomes 1. */
  mayDelete: () => boolean
  /** Apply to the lines that the bill had. A line that can't be deleted keeps its amount. */
  locks?: LineLocks<Line>
  /** Whether a row belongs to a line of the same goods, where that isn't always so. */
  isSame?: (line: Line, row: Line) => boolean
  /**
   * Picked goods get their removed line back, with the present prices and unit, instead of a second line. A function
   * builds the row in another way, from a copy of the line and the server's row.
   */
  revives?: boolean | ((removed: Line, row: Line) => Line)
  /**
   * Runs after each key, and when an amount of 0 was refused. Each key starts from the row as it was before the typing, so
   * everything that this changes must be in the row.
   */
  changeAmount?: (row: Line) => unknown
  /** Updates the row's other figures each time that it is filed. */
  settle?: (row: Line) => unknown
  /** Gives a line of the bill the form of the rows. */
  takeIn?: (line: Line) => Line
  /** Updates the other picked lines after a row was filed, such as goods that come with it. */
  changeOthers?: (lines: Line[], row: Line) => unknown
  /** Fields such as limits, which the server's row sets even if the bill has a line. */
  freshFields?: readonly (keyof Line)[]
  /** Keeps a new line that is set back to 0; otherwise it is removed. */
  keepsZero?: boolean
  /** Whether the goods must be in the bill: they are picked as soon as the user sees them, at any amount. */
  isNeeded?: (row: Line) => boolean
}

const takeId = <Line extends BillLine>({ id, uuid }: Line, row: Line): Line => ({ ...row, id, uuid })

/**
 * The lines that a picker edits: a copy of the bill's. Each row of the picker has the key of its line, or a new key,
 * and is filed under that key, whichever page or search has brought the row.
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

  /** Returns the row for a line or for listed goods: a copy of the line that has them, or the goods at the amount 0. */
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

  /** Returns why a line can't be set to 0, and the amount that it gets instead. */
  function refuseZero(row: Line, held: Line): { reason: string; amount: unknown } | undefined {
    const isOfBill = given.some(({ uuid }) => uuid === row.uuid)
    const lock = isOfBill && locks?.removal?.(row)
    if (lock) return { reason: lock, amount: held[amount] }
    if (row.id && !mayDelete()) return { reason: '当前没有删除品项权限', amount: 1 }
    return undefined
  }

  function add(row: Line): void {
    lines.push(deepCopy(Object.assign(row, { changeType: 'add' })))
  }

  /** Only saved lines change their mark: new ones stay "add". */
  function replace(place: number, row: Line, mark: 'edit' | 'del'): void {
    if (row.id) row.changeType = mark
    lines[place] = deepCopy(row)
  }

  function remove(place: number, row: Line): void {
    if (row.id || keepsZero) replace(place, row, 'del')
    else lines.splice(place, 1)
  }

  return {
    lines,
    rowFor,

    /** Takes over what was typed in a row. Returns the reason if its line can't be set to 0. */
    file(row: Line): string | undefined {
      const typed = readNumber(row[amount])
      const place = lines.findIndex(({ uuid }) => uuid === row.uuid)
      const held = lines[place]
      const staysRemoved = held && !isLive(held) && typed === 0
      if (staysRemoved) return undefined

      const isEmptied = typed === 0 && !isNeeded(row)
      const refusal = held && isEmptied ? refuseZero(row, held) : undefined
      setAmount(row, refusal ? refusal.amount : typed)
      if (refusal) changeAmount?.(row)
      settle?.(row)

      if (held && isEmptied && !refusal) remove(place, row)
      else if (held) replace(place, row, 'edit')
      else if (typed > 0) add(row)
      changeOthers?.(lines, row)
      return refusal?.reason
    },
  }
}
