import { pickGoods } from '../goods-picker/pickGoods'
import type { PickerDefinition } from '../goods-picker/usePicker'
import { replaceHouse, type BillLine, type House } from '../lines'
import { whileOnTop } from '../popups/popups'
import { refuse } from '../refuse'
import { editHouses, type HouseEditorOptions } from './linePopups'

/** Puts the picked lines of a warehouse beside those that it had. */
type Join<Line> = (held: readonly Line[], picked: readonly Line[]) => Line[]

export interface FillHouseOptions<Line extends BillLine> extends Omit<
  HouseEditorOptions<Line>,
  'fill' | 'handOn'
> {
  picker: (house: House) => PickerDefinition<Line>
  /** Goods that a warehouse has already are picked as further lines, which this joins; otherwise their lines are edited. */
  join?: Join<Line> | false
  /** Goods are picked over the page of warehouses, which stays open until it is saved. */
  staysOpen?: boolean
  /** Takes over what was done on the page of warehouses, though it was not saved there; it is dropped without it. */
  keeps?: {
    /** choice: when a warehouse is chosen. leaving: when the user looks for another one, or goes back. */
    at: 'choice' | 'leaving'
    take(lines: Line[]): void
  }
}

async function pickFor<Line extends BillLine>(
  house: House,
  lines: readonly Line[],
  { picker, join, houseOf }: Pick<FillHouseOptions<Line>, 'picker' | 'join' | 'houseOf'>,
): Promise<Line[]> {
  const held = lines.filter((line) => houseOf(line)?.id === house.id)
  const picked = await pickGoods(join ? [] : held, picker(house))
  return replaceHouse(lines, houseOf, house, join ? join(held, picked) : picked)
}

/** Lets the user choose a warehouse and pick goods for it, or remove others, and gives all lines back. */
export async function fillHouse<Line extends BillLine>(
  lines: readonly Line[],
  options: FillHouseOptions<Line>,
): Promise<Line[]> {
  const { keeps, staysOpen } = options
  let held = lines
  function keep(edited: Line[]): void {
    held = edited
    keeps?.take(edited)
  }

  const fill = (house: House, of: readonly Line[]) => pickFor(house, of, options)
  const { house, lines: rest } = await editHouses(lines, {
    ...options,
    fill: staysOpen ? fill : undefined,
    handOn: keeps?.at === 'leaving' ? keep : undefined,
  })
  if (!house) return rest
  if (keeps?.at === 'choice') keep(rest)
  return fill(house, held)
}

interface AddByHouse<Line extends BillLine> extends FillHouseOptions<Line> {
  /** Tells whether the page of warehouses has more to offer, and is worth opening for a single one. */
  offersMore?: () => Promise<boolean>
  /** The warehouses that count, where the lookup lists others. */
  findOwn?: () => Promise<House[]>
  /** Says that there is none; the usual text without it. */
  noHouse?: string
}

/** The same for an organisation with several warehouses; for a single one goods are picked at once. */
export async function addByHouse<Line extends BillLine>(
  lines: readonly Line[],
  { offersMore, findOwn, noHouse = '该机构没有仓库，不能新增!', ...options }: AddByHouse<Line>,
): Promise<Line[]> {
  const [house, another] = await whileOnTop(findOwn?.() ?? options.lookup.find(null, { start: 0, size: 50 }))
  if (!house) refuse(noHouse, 'fail')
  const isPageNeeded = another || (offersMore && (await whileOnTop(offersMore())))
  return isPageNeeded ? fillHouse(lines, options) : pickFor(house, lines, options)
}
