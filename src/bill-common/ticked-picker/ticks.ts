import { shallowReactive } from 'vue'
import { newLineKey } from '@/core/pure/keys'
import { readNumber } from '@/core/pure/numbers'
import type { BillLine } from '../lines'

/** A row with a box to tick. Products and dishes come in the form of lines. */
export interface TickedRow extends BillLine {
  checked?: boolean
}

/** The server's record in a row that a product or a dish was given the form of. */
export function recordOf<Row extends TickedRow & { bomDTO?: object }>(row: Row) {
  const { uuid: _key, checked: _tick, goodsDTO: _goods, unitDTO: _unit, bomDTO: _bom, ...record } = row
  return record
}

export interface TickRules<Row extends TickedRow> {
  /** What a row of the server stands for: one that comes again under the same key is the same. */
  keyOf(row: Row): string
  /** The field of the row's amount; without it rows are only ticked. */
  amount?: keyof Row & string
  /** A row set back to 0 loses its tick, but is missed on the way out until its box is emptied too. */
  keepsEmptied?: boolean
}

/** The rows that are ticked in a picker. They outlast searches and pages, with what was typed in them. */
export function createTicks<Row extends TickedRow>({ keyOf, amount, keepsEmptied }: TickRules<Row>) {
  const lines = shallowReactive<Row[]>([])
  const keys = new Map<string, string>()

  /** The client's key for what the row stands for: the same whenever the server lists it. */
  function uuidOf(row: Row): string {
    const key = keyOf(row)
    const known = keys.get(key) ?? newLineKey()
    keys.set(key, known)
    return known
  }

  const placeOf = ({ uuid }: Row) => lines.findIndex((line) => line.uuid === uuid)

  function setTicked(row: Row, isTicked: boolean): void {
    row.checked = isTicked
    const place = placeOf(row)
    if (isTicked && place < 0) lines.push(row)
    if (!isTicked && place >= 0) lines.splice(place, 1)
  }

  function rowFor(row: Row): Row {
    const uuid = uuidOf(row)
    const held = lines.find((line) => line.uuid === uuid)
    return held ?? { ...row, ...(amount && { [amount]: '0' }), uuid, checked: false }
  }

  return {
    lines,
    rowFor,

    /** Ticks a row that was found in another way than by the list. */
    add(found: Row): Row {
      const row = rowFor(found)
      setTicked(row, true)
      return row
    },

    /** The row itself has been tapped. */
    toggle: (row: Row): void => setTicked(row, !row.checked),

    /** The row's box has been tapped, and shows it already. */
    turn: (row: Row): void => setTicked(row, Boolean(row.checked)),

    /** An amount ticks its row. */
    follow(row: Row): void {
      const isAmount = amount !== undefined && readNumber(row[amount]) > 0
      if (isAmount || !keepsEmptied) setTicked(row, isAmount)
      else row.checked = false
    },

    /** The row is left: what the keypad has typed becomes a number. */
    file(row: Row): undefined {
      if (amount) Object.assign(row, { [amount]: readNumber(row[amount]) })
    },

    /** Other rows take the place of all ticked ones; `shown` are those on the screen. */
    replace(rows: readonly Row[], shown: readonly Row[]): void {
      const ticked = rows.map((row) => ({ ...row, uuid: uuidOf(row), checked: true }))
      lines.splice(0, lines.length, ...ticked)
      for (const row of shown) row.checked = placeOf(row) >= 0
    },

    lacksAmount: () => amount !== undefined && lines.some((row) => readNumber(row[amount]) === 0),
  }
}

export type Ticks<Row extends TickedRow> = ReturnType<typeof createTicks<Row>>
