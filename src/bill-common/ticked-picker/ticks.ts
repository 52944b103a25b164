import { shallowReactive } from 'vue'
import { newLineKey } from '@/core/pure/keys'
import { readNumber } from '@/core/pure/numbers'
import type { BillLine } from '../lines'

/** A row with a checkbox. Products and dishes are given the form of lines. */
export interface TickedRow extends BillLine {
  checked?: boolean
}

/** Returns the server's record of a product or dish, without the fields that gave it the form of a line. */
export function recordOf<Row extends TickedRow & { bomDTO?: object }>(row: Row) {
  const { uuid: _key, checked: _tick, goodsDTO: _goods, unitDTO: _unit, bomDTO: _bom, ...record } = row
  return record
}

export interface TickRules<Row extends TickedRow> {
  /** Returns a key for a row of the server. Rows with the same key are the same. */
  keyOf(row: Row): string
  /** The field for the row's amount. Without it, rows are only ticked. */
  amount?: keyof Row & string
  /** A row set back to 0 loses its tick, but must get an amount or be unticked before the user can confirm. */
  keepsEmptied?: boolean
}

/** The ticked rows of a picker. They remain, with their amounts, when other rows are searched or loaded. */
export function createTicks<Row extends TickedRow>({ keyOf, amount, keepsEmptied }: TickRules<Row>) {
  const lines = shallowReactive<Row[]>([])
  const keys = new Map<string, string>()

  /** Returns the client's key for a row: the same one each time that the server lists it. */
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

    /** Ticks a row that doesn't come from the list, such as a scanned one. */
    add(found: Row): Row {
      const row = rowFor(found)
      setTicked(row, true)
      return row
    },

    /** For a tap on the row. */
    toggle: (row: Row): void => setTicked(row, !row.checked),

    /** For a tap on the row's checkbox, which has changed already. */
    turn: (row: Row): void => setTicked(row, Boolean(row.checked)),

    /** Ticks a row that has an amount, and unticks it at 0. */
    follow(row: Row): void {
      const isAmount = amount !== undefined && readNumber(row[amount]) > 0
      if (isAmount || !keepsEmptied) setTicked(row, isAmount)
      else row.checked = false
    },

    /** Turns the typed text into a number when the user leaves the row. */
    file(row: Row): undefined {
      if (amount) Object.assign(row, { [amount]: readNumber(row[amount]) })
    },

    /** Replaces all ticked rows. `shown`: the rows on the screen. */
    replace(rows: readonly Row[], shown: readonly Row[]): void {
      const ticked = rows.map((row) => ({ ...row, uuid: uuidOf(row), checked: true }))
      lines.splice(0, lines.length, ...ticked)
      for (const row of shown) row.checked = placeOf(row) >= 0
    },

    lacksAmount: () => amount !== undefined && lines.some((row) => readNumber(row[amount]) === 0),
  }
}

export type Ticks<Row extends TickedRow> = ReturnType<typeof createTicks<Row>>
