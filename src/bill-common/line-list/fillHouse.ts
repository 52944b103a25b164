import { pickGoods } from '../goods-picker/pickGoods'
import type { PickerDefinition } from '../goods-picker/usePicker'
import { mergeLines, replaceHouse, sameGoodsUnitBatch, type BillLine, type House } from '../lines'
import { whileOnTop } from '../popups/popups'
import { refuse } from '../refuse'
import { editHouses, type HouseEditorOptions } from './linePopups'

export interface FillHouseOptions<Line extends BillLine> extends Omit<HouseEditorOptions<Line>, 'fill'> {
  picker: (house: House) => PickerDefinition<Line>
  /** Goods that a warehouse has already are picked as further lines; otherwise their lines are edited. */
  allowsSame?: boolean
  /** Whether such a line takes the place of one that the warehouse has: of the same batch, without it. */
  isAgain?: (line: Line, pick: Line) => boolean
  /** Goods are picked over the page of warehouses, which stays open until it is saved. */
  staysOpen?: boolean
}

type BatchLine = BillLine & { batchCode?: string | null }

// Beside the lines that are there, only a batch can arrive twice.
const isSameBatch = (line: BatchLine, pick: BatchLine) =>
  Boolean(line.batchCode) && sameGoodsUnitBatch(line, pick)

async function pickFor<Line extends BatchLine>(
  house: House,
  lines: readonly Line[],
  {
    picker,
    allowsSame,
    isAgain = isSameBatch,
    houseOf,
  }: Pick<FillHouseOptions<Line>, 'picker' | 'allowsSame' | 'isAgain' | 'houseOf'>,
): Promise<Line[]> {
  const held = lines.filter((line) => houseOf(line)?.id === house.id)
  const picked = await pickGoods(allowsSame ? [] : held, picker(house))
  return replaceHouse(lines, houseOf, house, allowsSame ? mergeLines(held, picked, isAgain) : picked)
}

/** Lets the user choose a warehouse and pick goods for it, or remove others, and gives all lines back. */
export async function fillHouse<Line extends BatchLine>(
  lines: readonly Line[],
  options: FillHouseOptions<Line>,
): Promise<Line[]> {
  let held = lines
  const fill = (house: House, of: readonly Line[]) => pickFor(house, of, options)
  const { house, lines: rest } = await editHouses(lines, {
    ...options,
    fill: options.staysOpen ? fill : undefined,
    handOn:
      options.handOn &&
      ((edited) => {
        held = edited
        options.handOn?.(edited)
      }),
  })
  return house ? fill(house, held) : rest
}

interface AddByHouse<Line extends BillLine> extends FillHouseOptions<Line> {
  /** Tells whether the page of warehouses has more to offer, and is worth opening for a single one. */
  offersMore?: () => PromiseLike<boolean>
}

/** The same for an organisation with several warehouses; for a single one goods are picked at once. */
export async function addByHouse<Line extends BatchLine>(
  lines: readonly Line[],
  { offersMore, ...options }: AddByHouse<Line>,
): Promise<Line[]> {
  const [house, another] = await whileOnTop(options.lookup.find(null, { start: 0, size: 50 }))
  if (!house) refuse('该机构没有仓库，不能新增!', 'fail')
  const isPageNeeded = another || (offersMore && (await whileOnTop(offersMore())))
  return isPageNeeded ? fillHouse(lines, options) : pickFor(house, lines, options)
}
