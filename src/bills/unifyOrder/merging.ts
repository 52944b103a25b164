import { hiddenValue } from '@/core/pure/hiddenValue'
import { deepCopy } from '@/core/pure/records'
import { dropNoise, readNumber } from '@/core/pure/numbers'
import { houseOf } from '@/bill-common/j4/receipts/receipt'
import { isLive, liveLines, markEdited, type LineUnit } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { wasCounted } from '@/bill-common/scan/count'
import { recounted } from '@/bill-common/versions/figures'
import { money } from './lineMoney'
import { isAccepted, type Line } from './record'

// Lines of the same goods can be received as one row. Changes of the row are distributed over its lines.

/** The lines behind a row, as they were when it was made or when its unit last changed. */
const parts = hiddenValue<Line[]>('parts', () => [])

const sumOf = (lines: readonly Line[], figure: (line: Line) => unknown) =>
  dropNoise(lines.reduce((sum, line) => sum + readNumber(figure(line)), 0))

/** Adds up amounts and moneys, rounded as each line sends them. With an amount of 0, the first line's prices apply. */
function totalsOf(lines: readonly Line[]) {
  const [first] = lines
  const busUnitInAmount = sumOf(lines, (line) => line.busUnitInAmount)
  const [inMoney, inMoneyWithTax] = [
    sumOf(lines, (line) => round(line.inMoney)),
    sumOf(lines, (line) => round(line.inMoneyWithTax)),
  ]
  return {
    busUnitInAmount,
    inMoney,
    inMoneyWithTax,
    taxInMoney: sumOf(lines, ({ taxInMoney }) => round(taxInMoney)),
    price: busUnitInAmount ? inMoney / busUnitInAmount : first?.price,
    taxPrice: busUnitInAmount ? inMoneyWithTax / busUnitInAmount : first?.taxPrice,
  }
}

function additionalOf(lines: readonly Line[]): Line['additional'] {
  const first = lines[0]?.additional
  const additional = first && { ...first, redScan: Number(lines.every(wasCounted)) }
  if (!additional?.assistUnit) return additional
  return {
    ...additional,
    assistUnitAmount: sumOf(lines, (line) => line.additional?.assistUnitAmount),
    assistUnitOutAmount: sumOf(lines, (line) => line.additional?.assistUnitOutAmount),
    assistUnitOrderAmount: sumOf(lines, (line) => line.additional?.assistUnitOrderAmount),
  }
}

/** Makes a row represent the given lines, with their totals. If one of them is accepted, the row is locked. */
function standFor(row: Line, lines: Line[]): Line {
  const { unitDTO, outOrderAmount, checkAmount, checkFlag } = lines[0] ?? row
  Object.assign(row, {
    ...{ unitDTO, outOrderAmount, checkAmount },
    ...totalsOf(lines),
    rawAmount: round(sumOf(lines, ({ rawAmount }) => rawAmount)),
    additional: additionalOf(lines),
    checkFlag: lines.some(isAccepted) ? '1' : checkFlag,
    isWeightSign: lines.some(({ isWeightSign }) => isWeightSign),
  })
  parts.write(row, lines)
  return row
}

/** Merges lines of the same goods, unit and warehouse into one row each. */
export function mergeLines(lines: readonly Line[]): Line[] {
  const groups = new Map<string, Line[]>()
  for (const line of deepCopy(liveLines(lines))) {
    const key = JSON.stringify([houseOf(line)?.id, line.goodsDTO?.id, line.unitDTO?.id])
    groups.set(key, [...(groups.get(key) ?? []), line])
  }
  return [...groups.values()].flatMap((held) => held.slice(0, 1).map((first) => standFor({ ...first }, held)))
}

interface Place {
  amount: number
  /** The highest amount that fits. */
  most: number
}

/** Distributes a difference over the lines: fills or empties them one after another. */
function distribute(difference: number, places: readonly Place[]): number[] {
  let rest = Math.abs(difference)
  return places.map(({ amount, most }) => {
    if (rest === 0) return amount
    // A line above its limit is reduced to it; the excess goes to the next lines.
    const share = difference < 0 ? Math.min(rest, amount) : Math.min(rest, most - amount)
    rest = dropNoise(rest - share)
    return dropNoise(difference < 0 ? amount - share : amount + share)
  })
}

/** Distributes a new total over lines, and marks those that change. */
function spread(
  lines: readonly Line[],
  total: unknown,
  placeOf: (line: Line) => Place,
  write: (line: Line, amount: number) => void,
): void {
  const places = lines.map(placeOf)
  const before = places.reduce((sum, { amount }) => sum + amount, 0)
  const difference = round(round(total) - round(before))
  if (difference === 0) return
  distribute(difference, places).forEach((amount, index) => {
    const line = lines[index]
    if (!line || amount === places[index]?.amount) return
    write(line, amount)
    markEdited(line)
  })
}

/** Returns the lines of a row with its new amount distributed over them; empty for a line that isn't merged. */
export function partsOf(row: Line, amount: unknown = row.busUnitInAmount): Line[] {
  const held = parts.read(row) ?? []
  const lines = deepCopy(held)
  if (!isLive(row)) return lines.map((line) => ({ ...line, changeType: 'del' }))

  spread(
    lines,
    amount,
    (line) => ({
      amount: readNumber(line.busUnitInAmount),
      most: line.autoType === 2 ? Infinity : readNumber(line.rawAmount),
    }),
    money.setAmount,
  )
  if (wasCounted(row) && !held.every(wasCounted)) {
    for (const line of lines) {
      line.additional = { ...line.additional, redScan: 1 }
      if (recounted.read(row)) recounted.write(line, true)
      markEdited(line)
    }
  }
  if (!row.additional?.assistUnit) return lines
  const last = lines.at(-1)
  spread(
    lines,
    row.additional.assistUnitAmount,
    (line) => ({
      amount: readNumber(line.additional?.assistUnitAmount),
      most: line === last ? Infinity : readNumber(line.additional?.assistUnitOutAmount),
    }),
    (line, assistUnitAmount) => (line.additional = { ...line.additional, assistUnitAmount }),
  )
  return lines
}

/** Updates the figures of a row to the totals of its lines. `amount` replaces the row's amount, such as a count. */
export function updateTotals(row: Line, amount?: unknown): void {
  const lines = partsOf(row, amount)
  if (!lines.length) return
  const { busUnitInAmount: _typed, ...figures } = totalsOf(lines)
  Object.assign(row, figures)
}

/** Changes the unit of a line, or of all lines of a row. Refuses units in which a line's amount would round to 0. */
export function changeUnit(line: Line, unit: LineUnit): void {
  const lines = partsOf(line)
  if (!lines.length) return money.changeUnit(line, unit)
  for (const part of lines) {
    const additional = part.additional && { ...part.additional }
    money.changeUnit(part, unit)
    // Restores the line's own second amount, which may be 0 although the row has one.
    if (readNumber(line.additional?.assistUnitAmount)) part.additional = additional
    markEdited(part)
  }
  standFor(line, lines)
}
