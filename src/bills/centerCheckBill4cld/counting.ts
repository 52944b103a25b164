import { divide, readNumber, toFixedZPX } from '@/core/pure/numbers'
import { $qyCalculation } from '@/core/state/calculation'
import { figuresOf } from '@/bill-common/versions/figures'
import { markEdited } from '@/bill-common/lines'
import type { CountField, Line } from './family'
import { derivesAssist } from './params'

export const calculation = $qyCalculation('centerCheckBill4cld')

type Units = Pick<Line, 'busUnit1' | 'busUnit2'>

/** True if the goods are counted in two units. With one unit, the second field repeats the first. */
export const hasTwoUnits = ({ busUnit1, busUnit2 }: Units): boolean =>
  Boolean(busUnit1) && busUnit1 !== busUnit2

const differences = {
  busFactAmount1: calculation.computeDiffAmount,
  busFactAmount2: calculation.computeDiffAmount2,
  assistFactAmount: calculation.computeDiffAssistAmount,
}

/** Recalculates the differences between counted and book amounts, in all units. */
const followCounts = (line: Line): void => Object.values(differences).forEach((follow) => follow(line))

export const countFigures = figuresOf<Line>()({
  amounts: ['busFactAmount1', 'busFactAmount2', 'assistFactAmount'],
  terms: [
    ...(['busBillAmount1', 'busBillAmount2', 'assistBillAmount'] as const),
    ...(['busDiffAmount', 'busDiffAmount2', 'assistDiffAmount'] as const),
  ],
  termsName: '账存',
  follow: followCounts,
})

/** Calculates the assist amount from the count. With two units it can't: the assist amount may belong to either. */
function followAssist(line: Line, decimals: number): void {
  const { busUnit1, busUnitRatio, busFactAmount1, assistUnit, assistUnitRatio } = line
  if (!derivesAssist() || !assistUnit || !busUnit1 || hasTwoUnits(line)) return
  const assist = divide(readNumber(busUnitRatio) * readNumber(busFactAmount1), readNumber(assistUnitRatio))
  if (assist !== undefined) line.assistFactAmount = toFixedZPX(assist, decimals)
}

/** Writes a counted amount and recalculates what depends on it. A typed amount stays a string. */
export function count(line: Line, field: CountField, amount: number | string, assistDecimals = 4): void {
  Object.assign(line, { [field]: amount })
  differences[field](line)
  if (field === 'busFactAmount1') followAssist(line, assistDecimals)
  markEdited(line)
}

/** Replaces a lone "." or "-" by 0: counts are sent as they were typed. */
export function dropLoneMarks(lines: readonly Line[]): void {
  for (const line of lines) {
    for (const field of Object.keys(differences) as CountField[]) {
      if (line[field] === '.' || line[field] === '-') line[field] = 0
    }
  }
}

/** Gives all lines that are added together one number: the first line's, plus 1. */
export function numberAdded(held: readonly Line[], added: readonly Line[]): void {
  const [first] = held
  const num = first ? readNumber(first.num) + 1 : '1'
  for (const line of added) if (line.changeType === 'add') line.num = num
}
