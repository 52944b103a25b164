import { forgetExact, readExact, writeExact } from '@/core/pure/exact'
import { newLineKey } from '@/core/pure/keys'
import { divide, readNumber, unitFactor } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { completeAssist, nameAssistUnit } from '@/bill-common/j4/assistAmount'
import { clearLines, giveKeys, markEdited, type LineUnit } from '@/bill-common/lines'
import { figuresOf } from '@/bill-common/versions/figures'
import { refuse } from '@/bill-common/refuse'
import { round } from '@/bill-common/round'
import { $qyJ4Calculation } from '@/ui/messages/j4Calculation'
import { isOn, type Bom, type Line, type MaterialLine } from './record'

// What follows from what in a line and its materials: the same in cells, searches, editors and pickers.

const { changeAssistAmount, setDataAssist } = $qyJ4Calculation

/** Figures that travel with all their decimals. */
function scale<Line extends object>(line: Line, field: keyof Line & string, factor: number): void {
  if (line[field]) Object.assign(line, { [field]: readNumber(line[field]) * factor })
}

/** The amount in the goods' second unit follows the first one. */
export const followCount = (line: Line | MaterialLine): void =>
  void changeAssistAmount(line, 'factCount', 'amount')

/**
 * What a material has to be for an output. Where the switch is on, that is what was used, too. Materials that were added
 * by hand have no usage, and keep the amount that was typed.
 */
function followUsage(material: MaterialLine, output: number): void {
  const usage = readNumber(material.crude)
  material.theoryCount = round(output * usage)
  if (!usage || !isOn('sysCarBillChangeAmount')) return
  forgetExact(material, 'factCount')
  material.factCount = material.theoryCount
  followCount(material)
}

/** Moneys and materials follow the output. Call it only when that has changed: materials may be corrected by hand. */
export function followOutput(line: Line): void {
  const output = readNumber(line.factCount)
  line.factMoney = round(readNumber(line.price) * output)
  line.taxInMoney = round(line.factMoney * readNumber(line.tax))
  for (const material of line.bomDetail ?? []) {
    followUsage(material, output)
    markEdited(material)
  }
}

/** After the output was typed. */
export function changeOutput(line: Line): void {
  forgetExact(line, 'factCount')
  followCount(line)
  followOutput(line)
}

/** Materials are merged by themselves. */
export const outputFigures = figuresOf<Line>()({
  amounts: ['factCount'],
  terms: ['price', 'tax', 'factMoney', 'taxInMoney'],
  follow: changeOutput,
})

/** After the output was typed in the goods' second unit. */
export function changeAssistOutput(line: Line): void {
  const before = line.factCount
  changeAssistAmount(line, 'factCount', 'assistAmount')
  if (line.factCount !== before) followOutput(line)
}

/** For pickers: a line that was never counted in the goods' second unit has no such amount, rather than 0. */
export const withoutAssist = <Any extends Line | MaterialLine>(line: Any): Any =>
  line.goodsDTO?.hasAssistUnit && !line.assistUnit ? { ...line, assistUnitAmount: null } : line

/** What another unit makes of an amount. */
const countIn = (line: Line | MaterialLine, unit: LineUnit): number =>
  round(readExact(line, 'factCount') * unitFactor(line.unitDTO, unit))

/** For pickers, in which a line without an amount leaves the bill. */
export function refuseLostCount(line: Line | MaterialLine, unit: LineUnit): void {
  if (readNumber(line.factCount) > 0 && countIn(line, unit) === 0) refuse('换算后数量为0,不能使用该单位!')
}

/**
 * The same output in another unit. Where nothing is left of it, moneys and materials wait for the next amount
 * that is typed, but price and usage belong to the new unit already.
 */
export function changeOutputUnit(line: Line, unit: LineUnit): void {
  const factor = unitFactor(line.unitDTO, unit)
  writeExact(line, 'factCount', readExact(line, 'factCount') * factor, round)
  line.unitDTO = unit
  scale(line, 'price', 1 / factor)
  for (const material of line.bomDetail ?? []) {
    scale(material, 'crude', 1 / factor)
    markEdited(material)
  }
  markEdited(line)
  if (line.factCount === 0) return
  followOutput(line)
  completeAssist(line, 'factCount')
}

/** Materials as a recipe lists them, for a line that is about to get them. */
export const newMaterials = (materials: readonly MaterialLine[] | null | undefined): MaterialLine[] =>
  giveKeys(
    deepCopy([...(materials ?? [])]).map((material) => {
      setDataAssist(material)
      return { ...nameAssistUnit(material), changeType: 'add' }
    }),
  )

/** New materials take the place of those that a line has; saved ones are deleted by the next save. */
export const replaceMaterials = (line: Line, added: readonly MaterialLine[]): MaterialLine[] => [
  ...clearLines(line.bomDetail ?? []),
  ...added,
]

/** Makes the goods by another recipe. The output keeps its number, now in the recipe's unit, and its money. */
export function takeBom(line: Line, bom: Bom): void {
  const output = readNumber(line.factCount)
  const added = newMaterials(bom.bomDetail)
  for (const material of added) followUsage(material, output)
  const unitDTO = bom.unitDTO ?? line.unitDTO
  scale(line, 'price', 1 / unitFactor(line.unitDTO, unitDTO))
  Object.assign(line, { bomDTO: bom, unitDTO, bomDetail: replaceMaterials(line, added) })
}

const readFigures = ['factCount', 'factMoney', 'processingFee', 'sumMoney', 'planCount', 'planMoney'] as const

/** Completes a line as it arrives. Stored materials keep their ids as keys, so that two readings compare. */
export function readFinished(line: Line, audited: boolean): Line {
  for (const field of readFigures) if (line[field]) line[field] = round(line[field])
  if (audited) line.price = priceOf(line.sumMoney, line)
  line.bomDetail = (line.bomDetail ?? []).map((material) => ({
    ...material,
    uuid: material.id ? String(material.id) : newLineKey(),
  }))
  return line
}

/** What one unit has cost. Without an amount nobody knows, and the price stays as it came. */
export const priceOf = (money: unknown, { factCount, price }: Line | MaterialLine): number | undefined => {
  const found = divide(readNumber(money), readNumber(factCount))
  return found === undefined ? price : round(found)
}

const shownFigures = [
  'factCount',
  'factMoney',
  'theoryMoney',
  'planMoney',
  'planCount',
  'theoryCount',
] as const

/** The materials of a line, to be shown and edited: prices and moneys are found here, and nowhere else. */
export function openMaterials({ bomDetail }: Line, audited: boolean): MaterialLine[] {
  const materials = deepCopy(bomDetail ?? [])
  for (const material of materials) {
    if (audited) material.price = priceOf(material.factMoney, material)
    else {
      const price = readNumber(material.referencePrice)
      Object.assign(material, {
        price: round(price),
        factMoney: price * readNumber(material.factCount),
        theoryMoney: price * readNumber(material.theoryCount),
        planMoney: price * readNumber(material.planCount),
      })
    }
    for (const field of shownFigures) material[field] = round(material[field])
  }
  return materials
}

/** The same material in another unit: usage, price and theory go along. */
export function convertMaterial(line: MaterialLine, unit: LineUnit): void {
  const factor = unitFactor(line.unitDTO, unit)
  for (const field of ['factCount', 'theoryCount'] as const) {
    writeExact(line, field, readExact(line, field) * factor, round)
  }
  scale(line, 'crude', factor)
  scale(line, 'referencePrice', 1 / factor)
  line.unitDTO = unit
  completeAssist(line, 'factCount')
}

/** The same for a line that is in the list already: where nothing is left of the amount, the unit stays. */
export function changeMaterialUnit(line: MaterialLine, unit: LineUnit): void {
  markEdited(line)
  if (countIn(line, unit) > 0) return convertMaterial(line, unit)
  forgetExact(line, 'factCount')
  line.factCount = 0
}
