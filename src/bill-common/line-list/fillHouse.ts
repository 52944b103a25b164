import { pickGoods } from '../goods-picker/pickGoods'
import type { PickerDefinition } from '../goods-picker/usePicker'
import { replaceHouse, type BillLine, type House } from '../lines'
import { whileOnTop } from '@/ui/popups/popups'
import { refuse } from '../refuse'
import { editHouses, type HouseEditorOptions } from './linePopups'

/** Combines the picked lines of a warehouse with those that it had. */
type Join<Line> = (held: readonly Line[], picked: readonly Line[]) => Line[]

export interface FillHouseOptions<Line extends BillLine> extends Omit<HouseEditorOptions<Line>, 'fill'> {
  picker: (house: House) => PickerDefinition<Line>
  /** Adds picked goods as further lines, even if the warehouse has them. Without it, existing lines are edited. */
  join?: Join<Line> | false
  /** The page of warehouses stays open behind the picker, until the user saves it. */
  staysOpen?: boolean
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

/**
 * Lets the user remove warehouses from a bill, and choose one to pick goods for. The removals were confirmed, so they
 * stay even if the user then picks nothing.
 */
export async function fillHouse<Line extends BillLine>(
  bill: { lines: Line[] },
  options: FillHouseOptions<Line>,
): Promise<void> {
  const fill = (house: House, of: readonly Line[]) => pickFor(house, of, options)
  const { house, lines } = await editHouses(bill.lines, {
    ...options,
    fill: options.staysOpen ? fill : undefined,
  })
  bill.lines = lines
  if (house) bill.lines = await fill(house, lines)
}

interface AddByHouse<Line extends BillLine> extends FillHouseOptions<Line> {
  /** Returns whether the page of warehouses has more to offer, so that even a single warehouse needs it. */
  offersMore?: () => Promise<boolean>
  /** Finds the warehouses to count, where the lookup also lists others. */
  findOwn?: () => Promise<House[]>
  /** The message if there is no warehouse, in place of the usual one. */
  noHouse?: string
}

/** Works like `fillHouse`, but goes straight to the goods if the organisation has a single warehouse. */
export async function addByHouse<Line extends BillLine>(
  bill: { lines: Line[] },
  { offersMore, findOwn, noHouse = '该机构没有仓库，不能新增!', ...options }: AddByHouse<Line>,
): Promise<void> {
  const [house, another] = await whileOnTop(findOwn?.() ?? options.lookup.find(null, { start: 0, size: 50 }))
  if (!house) refuse(noHouse, 'fail')
  const isPageNeeded = another || (offersMore && (await whileOnTop(offersMore())))
  if (isPageNeeded) await fillHouse(bill, options)
  else bill.lines = await pickFor(house, bill.lines, options)
}
