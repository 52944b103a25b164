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
 * Returns the counts in both units, less the book amount, in the unit of the books. Without that unit, nothing is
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

/** Recalculates the difference. Call it after each change of a count or of the book amount. */
export function followCount(line: Line): void {
  line.diffAmount = differenceOf(line, store.sysPointSize)
}

/** Only the counts are typed; the rest is calculated. */
export const countFigures = figuresOf<Line>()({
  amounts: ['busUnitAmount', 'checkUnitAmount'],
  terms: ['accountAmount', 'accountMoney', 'diffAmount'],
  termsName: '账存',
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

/** Rounds the figures of a line from the server; missing ones become 0. */
export function roundLine(line: Line): void {
  for (const field of figures) line[field] = round(line[field])
  followCount(line)
}

/** Gives the counts that a line lacks their initial value. */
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

/** Completes a line that the server has made for goods new to the bill. */
export function newLine({ id: _none, ...made }: Line, header: Header): Line {
  const line: Line = { ...made, uuid: newLineKey(), changeType: 'add' }
  startCounts(line, header)
  followCount(line)
  return line
}
