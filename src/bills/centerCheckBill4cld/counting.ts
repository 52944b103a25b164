import { divide, readNumber, toFixedZPX } from '@/core/pure/numbers'
import { $qyCalculation } from '@/core/state/calculation'
import { figuresOf } from '@/bill-common/versions/figures'
import { markEdited } from '@/bill-common/lines'
import type { CountField, Line } from './family'
import { derivesAssist } from './params'

export const calculation = $qyCalculation('centerCheckBill4cld')

type Units = Pick<Line, 'busUnit1' | 'busUnit2'>

/** The goods are counted in two units; otherwise the second one repeats the first. */
export const hasTwoUnits = ({ busUnit1, busUnit2 }: Units): boolean =>
  Boolean(busUnit1) && busUnit1 !== busUnit2

const differences = {
  busFactAmount1: calculation.computeDiffAmount,
  busFactAmount2: calculation.computeDiffAmount2,
  assistFactAmount: calculation.computeDiffAssistAmount,
}

/** What was counted, less what the books say, in all units. */
export const followCounts = (line: Line): void => Object.values(differences).forEach((follow) => follow(line))

export const countFigures = figuresOf<Line>()({
  amounts: ['busFactAmount1', 'busFactAmount2', 'assistFactAmount'],
  terms: [
    ...(['busBillAmount1', 'busBillAmount2', 'assistBillAmount'] as const),
    ...(['busDiffAmount', 'busDiffAmount2', 'assistDiffAmount'] as const),
  ],
  follow: followCounts,
})

/** With a second unit nobody knows which part of the goods the assist amount is to follow. */
function followAssist(line: Line, decimals: number): void {
  const { busUnit1, busUnitRatio, busFactAmount1, assistUnit, assistUnitRatio } = line
  if (!derivesAssist() || !assistUnit || !busUnit1 || hasTwoUnits(line)) return
  const assist = divide(readNumber(busUnitRatio) * readNumber(busFactAmount1), readNumber(assistUnitRatio))
  if (assist !== undefined) line.assistFactAmount = toFixedZPX(assist, decimals)
}

/** Takes over what was counted of a line, and all that follows from it. A typed amount stays the text that it is. */
export function count(line: Line, field: CountField, amount: number | string, assistDecimals = 4): void {
  Object.assign(line, { [field]: amount })
  differences[field](line)
  if (field === 'busFactAmount1') followAssist(line, assistDecimals)
  markEdited(line)
}

/** Counts are sent as they were typed, but a lone point or minus is no number. */
export function dropLoneMarks(lines: readonly Line[]): void {
  for (const line of lines) {
    for (const field of Object.keys(differences) as CountField[]) {
      if (line[field] === '.' || line[field] === '-') line[field] = 0
    }
  }
}

/** All lines that are added at once get the number behind that of the bill's first line. */
export function numberAdded(held: readonly Line[], added: readonly Line[]): void {
  const [first] = held
  const num = first ? readNumber(first.num) + 1 : '1'
  for (const line of added) if (line.changeType === 'add') line.num = num
}
