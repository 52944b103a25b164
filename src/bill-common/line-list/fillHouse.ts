import { pickGoods } from '../goods-picker/pickGoods'
import type { PickerDefinition } from '../goods-picker/usePicker'
import { mergeLines, replaceHouse, sameGoodsUnitBatch, type BillLine, type House } from '../lines'
import { editHouses, type HouseEditorOptions } from './linePopups'

export interface FillHouseOptions<Line extends BillLine> extends HouseEditorOptions<Line> {
  picker: (house: House) => PickerDefinition<Line>
  /** Goods that a warehouse has already are picked as further lines; otherwise their lines are edited. */
  allowsSame?: boolean
}

/** Lets the user choose a warehouse and pick goods for it, or remove others, and gives all lines back. */
export async function fillHouse<Line extends BillLine & { batchCode?: string | null }>(
  lines: readonly Line[],
  { picker, allowsSame, ...options }: FillHouseOptions<Line>,
): Promise<Line[]> {
  const { house, lines: rest } = await editHouses(lines, options)
  if (!house) return rest

  const held = lines.filter((line) => options.houseOf(line)?.id === house.id)
  const picked = await pickGoods(allowsSame ? [] : held, picker(house))
  // Beside the lines that are there, only a batch can arrive twice.
  const isAgain = (line: Line, pick: Line) => Boolean(line.batchCode) && sameGoodsUnitBatch(line, pick)
  return replaceHouse(lines, options.houseOf, house, allowsSame ? mergeLines(held, picked, isAgain) : picked)
}
