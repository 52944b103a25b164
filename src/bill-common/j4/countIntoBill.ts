import { newLineKey } from '@/core/pure/keys'
import { create, reload, runSteps, say, send, showCreated, type Run, type Step } from '../actions'
import { store } from '@/core/state/store'
import type { BillLine, House } from '../lines'
import type { BillEditor } from '../useBillEditor'
import { saySaved, type CompleteRequest } from './j4Actions'
import type { J4Family } from './j4Family'
import type { J4Header } from './j4Header'

/** What becomes of counted goods: they are not left to a later save. */
export interface CountSteps<Bill> {
  /** Also runs half-way, when the user goes on to another warehouse. */
  store: Step<Bill>
  /** After the last save. */
  stored: Step<Bill>[]
  /** When the user goes back from a count whose bill was made half-way. */
  left: Step<Bill>[]
}

/** Counted goods are saved in a stored bill, which `saved` tells. */
export const savesCount = <Header extends J4Header, Line extends BillLine>(
  { requests }: J4Family<Header, Line>,
  saved: Step = saySaved,
): CountSteps<BillEditor<Header, Line>> => ({
  store: send(requests.save),
  stored: [reload, saved],
  left: [],
})

/** Counted goods make the bill of a create screen. */
export const makesCounted = <Header extends J4Header, Line extends BillLine>(
  family: J4Family<Header, Line>,
  more?: CompleteRequest<BillEditor<Header, Line>>,
): CountSteps<BillEditor<Header, Line>> => ({
  store: create<BillEditor<Header, Line>>(family.requests, more),
  stored: [say('生成单据成功'), showCreated],
  left: [(bill, run) => void (run.madeId = bill.id), showCreated],
})

/** Has the user count goods into a bill, and stores what was counted. */
export async function countIntoBill<Header extends J4Header, Line extends BillLine>(
  bill: BillEditor<Header, Line>,
  { store, stored, left }: CountSteps<typeof bill>,
  count: (store: Step<typeof bill>) => Promise<Line[]>,
): Promise<void> {
  const { id } = bill
  try {
    bill.lines = await count(store)
  } catch (declined) {
    if (bill.id !== id) await runSteps(bill, left)
    throw declined
  }
  const run: Run = {}
  await runSteps(bill, [store, ...stored], run)
}

interface Countable extends BillLine {
  scanAmount?: number | string
  assistUnitAmount?: number | string | null
  busUnitOutAmount?: number | string
  outHouseDTO?: House | null
  additional?: object | null
}

/** The line of counted goods that their warehouse doesn't have yet. */
export function countedLine<Line extends Countable>({ id: _none, ...scanned }: Line, house: House): Line {
  const { goodsDTO, scanAmount, assistUnitAmount = 0, additional } = scanned
  const isCounted =
    store.systemParams.sysOpenAssistUnitAmount && goodsDTO?.hasAssistUnit && assistUnitAmount !== null
  return {
    ...scanned,
    uuid: newLineKey(),
    changeType: 'add',
    goodsDTO: { ...goodsDTO, imageUrls: [] },
    outHouseDTO: { id: house.id, name: house.name },
    busUnitOutAmount: 0,
    scanAmount: scanAmount || 1,
    additional: isCounted ? { ...additional, assistUnit: goodsDTO.assistUnit, assistUnitAmount } : additional,
    giftFlag: false,
  } as object as Line
}
