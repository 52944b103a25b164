import { readExact, writeExact } from '@/core/pure/exact'
import { unitFactor } from '@/core/pure/numbers'
import type { LineUnit } from '../../lines'
import { refuse } from '../../refuse'
import { round } from '../../round'

interface UnitLine {
  unitDTO?: LineUnit | null
}

/** Converts amounts to another unit. Exact values are kept beside the line, so that going back restores them. */
export function convertAmounts<Line extends UnitLine>(
  line: Line,
  unit: LineUnit,
  fields: readonly (keyof Line & string)[],
): void {
  const factor = unitFactor(line.unitDTO, unit)
  for (const field of fields) {
    if (line[field]) writeExact(line, field, readExact(line, field) * factor, round)
  }
}

/** Converts prices per unit to another unit. */
export function convertPrices<Line extends UnitLine>(
  line: Line,
  unit: LineUnit,
  fields: readonly (keyof Line & string)[],
  roundPrice: (price: unknown) => number = round,
): void {
  const factor = unitFactor(unit, line.unitDTO)
  for (const field of fields) {
    if (line[field]) writeExact(line, field, readExact(line, field) * factor, roundPrice)
  }
}

/** Refuses a unit in which the amount would round to 0. */
export function refuseLost<Line extends UnitLine>(
  line: Line,
  unit: LineUnit,
  amount: keyof Line & string,
): void {
  const held = readExact(line, amount)
  const isLost = held > 0 && round(held * unitFactor(line.unitDTO, unit)) === 0
  if (isLost) refuse('换算后数量为0,不能使用该单位!')
}
