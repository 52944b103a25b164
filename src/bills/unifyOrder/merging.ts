import { deepCopy } from '@/core/pure/records'
import { dropNoise, readNumber } from '@/core/pure/numbers'
import { houseOf } from '@/bill-common/j4/receipt'
import { isLive, liveLines, markEdited } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { money } from './lineMoney'
import { isAccepted, type DistributionLine as Line } from './record'

// Lines of the same goods can be received together: as one row, whose changes go back to its lines.

const sumOf = (lines: readonly Line[], figure: (line: Line) => unknown) =>
  dropNoise(lines.reduce((sum, line) => sum + readNumber(figure(line)), 0))

/** Amount, moneys and prices of several lines in one unit. At the amount 0 the prices are the first one's. */
function totalsOf(lines: readonly Line[]) {
  const [first] = lines
  const amount = sumOf(lines, money.amountOf)
  const [inMoney, inMoneyWithTax] = [sumOf(lines, (l) => l.inMoney), sumOf(lines, (l) => l.inMoneyWithTax)]
  return {
    busUnitInAmount: round(amount),
    inMoney,
    inMoneyWithTax,
    taxInMoney: sumOf(lines, ({ taxInMoney }) => taxInMoney),
    price: amount ? inMoney / amount : first?.price,
    taxPrice: amount ? inMoneyWithTax / amount : first?.taxPrice,
  }
}

function additionalOf(lines: readonly Line[]): Line['additional'] {
  const first = lines[0]?.additional
  const additional = first && { ...first, redScan: Number(isCounted(lines)) }
  if (!additional?.assistUnit) return additional
  return {
    ...additional,
    assistUnitAmount: sumOf(lines, (line) => line.additional?.assistUnitAmount),
    assistUnitOutAmount: sumOf(lines, (line) => line.additional?.assistUnitOutAmount),
    assistUnitOrderAmount: sumOf(lines, (line) => line.additional?.assistUnitOrderAmount),
  }
}

/** The amount of all of them came from a scanner. */
const isCounted = (lines: readonly Line[]) => lines.every(({ additional }) => additional?.redScan === 1)

/** One row for the lines of the same goods, unit and warehouse. Where one of them is locked, the row is. */
export function mergeLines(lines: readonly Line[]): Line[] {
  const groups = new Map<string, Line[]>()
  for (const line of liveLines(lines)) {
    const key = JSON.stringify([houseOf(line)?.id, line.goodsDTO?.id, line.unitDTO?.id])
    groups.set(key, [...(groups.get(key) ?? []), line])
  }
  return [...groups.values()].flatMap((parts) =>
    parts.slice(0, 1).map((first) => ({
      ...deepCopy(first),
      ...totalsOf(parts),
      rawAmount: round(sumOf(parts, ({ rawAmount }) => rawAmount)),
      additional: additionalOf(parts),
      checkFlag: parts.some(isAccepted) ? '1' : first.checkFlag,
      isWeightSign: parts.some(({ isWeightSign }) => isWeightSign),
      ids: parts.map(({ id = '' }) => id),
    })),
  )
}

interface Place {
  amount: number
  /** As much as it takes. */
  most: number
}

/** An increase fills the places in their order, and a decrease empties them in it. */
function distribute(difference: number, places: readonly Place[]): number[] {
  let rest = Math.abs(difference)
  return places.map(({ amount, most }) => {
    if (rest === 0) return amount
    // A line above its most is brought down to it, and others take the excess.
    const share = difference < 0 ? Math.min(rest, amount) : Math.min(rest, most - amount)
    rest = dropNoise(rest - share)
    return dropNoise(difference < 0 ? amount - share : amount + share)
  })
}

/** Gives each line its part of a new total, and says which ones have changed. */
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

/** What a row makes of its lines. `held` are these as they were when the row was made; they stay as they are. */
export function spreadRow(row: Line, held: readonly Line[]): Line[] {
  const lines = deepCopy([...held])
  if (!isLive(row)) return lines.map((line) => ({ ...line, changeType: 'del' }))

  const { unitDTO } = row
  for (const line of lines) {
    if (!unitDTO || line.unitDTO?.id === unitDTO.id) continue
    money.convert(line, unitDTO)
    markEdited(line)
  }
  spread(
    lines,
    row.busUnitInAmount,
    (line) => ({
      amount: money.amountOf(line),
      most: line.autoType === 2 ? Infinity : readNumber(line.rawAmount),
    }),
    money.setAmount,
  )
  if (row.additional?.redScan === 1 && !isCounted(held)) {
    for (const line of lines) {
      line.additional = { ...line.additional, redScan: 1 }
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

/** What a row shows of its lines after a change: the very figures that are sent. */
export const followLines = (row: Line, lines: readonly Line[]): void => {
  const { busUnitInAmount: _typed, ...figures } = totalsOf(lines)
  Object.assign(row, figures)
}
