import { forgetExact, readExact, writeExact } from '@/core/pure/exact'
import { newLineKey } from '@/core/pure/keys'
import { divide, readNumber, unitFactor } from '@/core/pure/numbers'
import { deepCopy } from '@/core/pure/records'
import { completeAssist, nameAssistUnit } from '@/bill-common/j4/figures/assistAmount'
import { clearLines, giveKeys, markEdited, type LineUnit } from '@/bill-common/lines'
import { figuresOf } from '@/bill-common/versions/figures'
import { refuse } from '@/bill-common/refuse'
import { round } from '@/bill-common/round'
import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import { isOn, type Bom, type Line, type MaterialLine } from './record'

// Calculates the dependent figures of finished goods and materials, for cells, searches, editors and pickers.

const { changeAssistAmount, setDataAssist } = $qyJ4Calculation

/** Multiplies a figure that is stored unrounded. */
function scale<Line extends object>(line: Line, field: keyof Line & string, factor: number): void {
  if (line[field]) Object.assign(line, { [field]: readNumber(line[field]) * factor })
}

/** Recalculates the amount in the goods' second unit from the first one. */
export const followCount = (line: Line | MaterialLine): void =>
  void changeAssistAmount(line, 'factCount', 'amount')

/**
 * Calculates how much of a material an output needs. With `sysCarBillChangeAmount` on, that is taken as the amount
 * used, too. Materials added by hand have no `crude` and keep the typed amount.
 */
function followUsage(material: MaterialLine, output: number): void {
  const usage = readNumber(material.crude)
  material.theoryCount = round(output * usage)
  if (!usage || !isOn('sysCarBillChangeAmount')) return
  forgetExact(material, 'factCount')
  material.factCount = material.theoryCount
  followCount(material)
}

function followPrice(line: Line): void {
  line.factMoney = round(readNumber(line.price) * readNumber(line.factCount))
  line.taxInMoney = round(line.factMoney * readNumber(line.tax))
}

/** Recalculates money and materials. Call it only for a new output: users may have corrected materials by hand. */
export function followOutput(line: Line): void {
  const output = readNumber(line.factCount)
  followPrice(line)
  for (const material of line.bomDetail ?? []) {
    followUsage(material, output)
    markEdited(material)
  }
}

/** Recalculates a line after its output was typed. */
export function changeOutput(line: Line): void {
  forgetExact(line, 'factCount')
  followCount(line)
  followOutput(line)
}

/** Materials aren't listed here: the merge compares them one by one. */
export const outputFigures = figuresOf<Line>()({
  amounts: ['factCount'],
  terms: ['price', 'tax', 'factMoney', 'taxInMoney'],
  follow: changeOutput,
})

/** Recalculates a line after its output was typed in the second unit. */
export function changeAssistOutput(line: Line): void {
  const before = line.factCount
  changeAssistAmount(line, 'factCount', 'assistAmount')
  if (line.factCount !== before) followOutput(line)
}

/** For pickers: replaces the 0 of a line that has never been counted in its second unit by null. */
export const withoutAssist = <Any extends Line | MaterialLine>(line: Any): Any =>
  line.goodsDTO?.hasAssistUnit && !line.assistUnit ? { ...line, assistUnitAmount: null } : line

/** Converts the amount of a line into another unit, rounded. */
const countIn = (line: Line | MaterialLine, unit: LineUnit): number =>
  round(readExact(line, 'factCount') * unitFactor(line.unitDTO, unit))

/** Refuses a unit in which the amount would round to 0: in pickers, a line without an amount leaves the bill. */
export function refuseLostCount(line: Line | MaterialLine, unit: LineUnit): void {
  if (readNumber(line.factCount) > 0 && countIn(line, unit) === 0) refuse('换算后数量为0,不能使用该单位!')
}

/**
 * Converts an output into another unit. If the amount rounds to 0, price and usage are converted all the same, while
 * money and materials keep their figures until the next amount is typed.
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

/** Turns the materials of a recipe into new materials of a line. */
export const newMaterials = (materials: readonly MaterialLine[] | null | undefined): MaterialLine[] =>
  giveKeys(
    deepCopy([...(materials ?? [])]).map((material) => {
      setDataAssist(material)
      return { ...nameAssistUnit(material), changeType: 'add' }
    }),
  )

/** Replaces the materials of a line. Saved ones are marked as deleted until the next save. */
export const replaceMaterials = (line: Line, added: readonly MaterialLine[]): MaterialLine[] => [
  ...clearLines(line.bomDetail ?? []),
  ...added,
]

/** Switches to another recipe. The output keeps its number, now in the recipe's unit and at that unit's price. */
export function takeBom(line: Line, bom: Bom): void {
  const output = readNumber(line.factCount)
  const added = newMaterials(bom.bomDetail)
  for (const material of added) followUsage(material, output)
  const unitDTO = bom.unitDTO ?? line.unitDTO
  const factor = unitFactor(unitDTO, line.unitDTO)
  Object.assign(line, { bomDTO: bom, unitDTO, bomDetail: replaceMaterials(line, added) })
  if (factor === 1) return
  forgetExact(line, 'factCount')
  scale(line, 'price', factor)
  followPrice(line)
  if (output) followCount(line)
}

const readFigures = ['factCount', 'factMoney', 'processingFee', 'sumMoney', 'planCount', 'planMoney'] as const

/** Completes a line read from the server. Materials use their ids as keys, so that two readings can be compared. */
export function readFinished(line: Line, audited: boolean): Line {
  for (const field of readFigures) if (line[field]) line[field] = round(line[field])
  if (audited) line.price = priceOf(line.sumMoney, line)
  line.bomDetail = (line.bomDetail ?? []).map((material) => ({
    ...material,
    uuid: material.id ? String(material.id) : newLineKey(),
  }))
  return line
}

/** Returns the cost of one unit. Without an amount it can't be calculated, and the price stays as it was. */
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

/** Returns a copy of a line's materials to show and edit. Their prices and money are calculated only here. */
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

/** Converts a material into another unit, with its usage, reference price and theoretical amount. */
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

/** Changes the unit of a listed material. If the amount would round to 0, it becomes 0 and the unit stays. */
export function changeMaterialUnit(line: MaterialLine, unit: LineUnit): void {
  markEdited(line)
  if (countIn(line, unit) > 0) return convertMaterial(line, unit)
  forgetExact(line, 'factCount')
  line.factCount = 0
}
