import { newLineKey } from '@/core/pure/keys'
import { divide, readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { figuresOf } from '@/bill-common/versions/figures'
import { round } from '@/bill-common/round'
import { hasOneUnit, isInColumns, unitOf, type Header, type Line, type CountField } from './record'

type Counted = Pick<
  Line,
  'goodsBusUnit' | 'goodsCheckUnit' | 'busUnitAmount' | 'checkUnitAmount' | 'accountAmount'
>

/**
 * What was counted in both units, less what the books say, in the books' unit. Without that unit nothing can be
 * converted.
 */
export function differenceOf(
  { goodsBusUnit, goodsCheckUnit, busUnitAmount, checkUnitAmount, accountAmount }: Counted,
  decimals: number,
): number {
  const factor = goodsCheckUnit
    ? (divide(readNumber(goodsCheckUnit.value), readNumber(goodsBusUnit?.value)) ?? 1)
    : 0
  const counted = readNumber(busUnitAmount) + readNumber(checkUnitAmount) * factor
  return toFixedParseNumber(counted - readNumber(accountAmount), decimals)
}

/** After each change of a count or of the books' amount, whoever has made it. */
export function followCount(line: Line): void {
  line.diffAmount = differenceOf(line, store.sysPointSize)
}

/** Nothing but the counts is typed. */
export const countFigures = figuresOf<Line>()({
  amounts: ['busUnitAmount', 'checkUnitAmount'],
  terms: ['accountAmount', 'accountMoney', 'diffAmount'],
  follow: followCount,
})

const figures = [
  'accountMoney',
  'accountAmount',
  'checkUnitAmount',
  'busUnitAmount',
  'checkInOutMoney',
  'checkMoney',
] as const

/** A line of a stored bill, or one that the server has counted: what it lacks is 0. */
export function roundLine(line: Line): void {
  for (const field of figures) line[field] = round(line[field])
  followCount(line)
}

/** What a line lacks that can be counted begins at a value of its own. */
export function startCounts(line: Line, header: Header): void {
  const isFirst = isInColumns(header)
  const starts: Record<CountField, number> = {
    busUnitAmount: isFirst ? 1 : 0,
    checkUnitAmount: isFirst ? 0 : 1,
  }
  for (const field of ['busUnitAmount', 'checkUnitAmount'] as const) {
    const isTyped = line[unitOf[field]] && !(field === 'busUnitAmount' && hasOneUnit(line))
    if (isTyped) line[field] ??= starts[field]
  }
  if (store.systemParams.sysOpenAssistUnitAmount && line.assistUnit) line.assistUnitAmount ??= 1
}

/** The line that the server has made of goods which are new to the bill. */
export function newLine({ id: _none, ...made }: Line, header: Header): Line {
  const line: Line = { ...made, uuid: newLineKey(), changeType: 'add' }
  startCounts(line, header)
  followCount(line)
  return line
}
