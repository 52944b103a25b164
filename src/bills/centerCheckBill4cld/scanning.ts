import { newLineKey } from '@/core/pure/keys'
import { readNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import { liveLines } from '@/bill-common/lines'
import { round } from '@/bill-common/round'
import { callApi } from '@/server'
import { calculation, count, hasTwoUnits } from './counting'
import type { Header, Line } from './family'
import { findLineData, isSameGoods } from './goods'

interface CodeAnswer {
  goodsInfo?: Line[] | null
  scanResult: {
    data: {
      houseName?: string
      itemName?: string
      unit1Name?: string
      unit1Ratio?: number
      unit2Name?: string
      unit2Ratio?: number
    }
  }
}

/** The goods of a scanned code as a line, with an amount of 1 in each unit that the code names. */
export interface ScannedGoods {
  line: Line
  houseName?: string
  itemName?: string
}

const ofGoods = (lines: readonly Line[], scanned: Line) => lines.filter((line) => isSameGoods(line, scanned))

/** Returns the line that scanned goods are added to; undefined if the bill doesn't have them. */
export const lineToJoin = (lines: readonly Line[], scanned: Line) => ofGoods(liveLines(lines), scanned)[0]

/** Asks the server for the goods of a code; undefined if it knows none. */
export async function findScanned(
  code: string,
  header: Header,
  lines: readonly Line[],
): Promise<ScannedGoods | undefined> {
  const { goodsInfo, scanResult } = await callApi<CodeAnswer>('centerCheckBill4cld.getItemByBarCode', {
    data: { barcode: code, billId: header.id },
  })
  const goods = goodsInfo?.[0]
  if (!goods) return undefined
  const { houseName, itemName, unit1Name, unit1Ratio, unit2Name, unit2Ratio } = scanResult.data
  const second = unit2Name ? ([unit2Name, unit2Ratio] as const) : ([unit1Name, unit1Ratio] as const)
  const found = ofGoods(lines, goods).length
    ? {
        ...goods,
        busUnit1: unit1Name,
        busUnitRatio: unit1Ratio,
        busUnit2: second[0],
        busUnitRatio2: second[1],
      }
    : { ...goods, ...(await findLineData(header, goods)) }
  const line = { ...found, id: undefined, uuid: newLineKey(), busFactAmount1: 1 }
  if (hasTwoUnits(line) && line.busUnit2) line.busFactAmount2 = 1
  return { line, houseName, itemName }
}

type UnitField = 'busFactAmount1' | 'busFactAmount2'

const countsOf = (line: Line): [unit: string | undefined, field: UnitField][] => [
  [line.busUnit1, 'busFactAmount1'],
  ...(hasTwoUnits(line) ? [[line.busUnit2, 'busFactAmount2'] as [string | undefined, UnitField]] : []),
]

/** Assigns scanned amounts to the line's counts in the same units, or to the first count if no unit matches. */
function amountsFor(line: Line, scanned: Line): [UnitField, number][] {
  const named = new Map(countsOf(scanned).map(([unit, field]) => [unit, readNumber(scanned[field])]))
  const fitting = countsOf(line).flatMap(([unit, field]): [UnitField, number][] => {
    const amount = named.get(unit)
    return amount === undefined ? [] : [[field, amount]]
  })
  return fitting.length ? fitting : [['busFactAmount1', readNumber(scanned.busFactAmount1)]]
}

/** Adds scanned goods to the count of their line, or replaces it, and returns the line. Restores a deleted line. */
export function fileScanned(lines: Line[], scanned: Line, replaces: boolean): Line {
  const live = lineToJoin(lines, scanned)
  const held = live ?? ofGoods(lines, scanned)[0]
  const line = held ?? { ...scanned, uuid: newLineKey(), changeType: 'add' as const }
  if (!held) lines.push(line)
  if (held && !live) {
    line.changeType = 'edit'
    for (const [, field] of countsOf(line)) count(line, field, 0, store.sysPointSize)
  }
  for (const [field, amount] of amountsFor(line, scanned)) {
    const before = held && !replaces ? readNumber(line[field]) : 0
    count(line, field, round(before + amount), store.sysPointSize)
  }
  calculation.computeDiffAssistAmount(line)
  return line
}
