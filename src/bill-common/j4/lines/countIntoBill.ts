import { newLineKey } from '@/core/pure/keys'
import { create, reload, runSteps, say, send, showCreated, type Run, type Step } from '../../actions'
import { store } from '@/core/state/store'
import type { BillLine, House } from '../../lines'
import type { BillEditor } from '../../useBillEditor'
import { saySaved, type CompleteRequest } from '../j4Actions'
import type { J4Family } from '../j4Family'
import type { J4Header } from '../j4Header'

/** The steps that store counted goods at once, without waiting for the user to save. */
export interface CountSteps<Bill> {
  /** Also runs during the count, when the user goes on to another warehouse. */
  save: Step<Bill>
  /** Run after the last `save`. */
  saved: Step<Bill>[]
  /** Run when the user leaves the count after its bill was already created. */
  left: Step<Bill>[]
}

/** Saves counted goods in a stored bill. `saved` shows the success. */
export const savesCount = <Header extends J4Header, Line extends BillLine>(
  { requests }: J4Family<Header, Line>,
  saved: Step = saySaved,
): CountSteps<BillEditor<Header, Line>> => ({
  save: send(requests.save),
  saved: [reload, saved],
  left: [],
})

/** Creates the bill of a create screen from the counted goods. */
export const makesCounted = <Header extends J4Header, Line extends BillLine>(
  family: J4Family<Header, Line>,
  more?: CompleteRequest<BillEditor<Header, Line>>,
): CountSteps<BillEditor<Header, Line>> => ({
  save: create<BillEditor<Header, Line>>(family.requests, more),
  saved: [say('生成单据成功'), showCreated],
  left: [(bill, run) => void (run.madeId = bill.id), showCreated],
})

/** Lets the user count goods into a bill, then stores them. */
export async function countIntoBill<Header extends J4Header, Line extends BillLine>(
  bill: BillEditor<Header, Line>,
  { save, saved, left }: CountSteps<typeof bill>,
  count: (save: Step<typeof bill>) => Promise<Line[]>,
): Promise<void> {
  const { id } = bill
  try {
    bill.lines = await count(save)
  } catch (declined) {
    if (bill.id !== id) await runSteps(bill, left)
    throw declined
  }
  const run: Run = {}
  await runSteps(bill, [save, ...saved], run)
}

interface Countable extends BillLine {
  scanAmount?: number | string
  assistUnitAmount?: number | string | null
  busUnitOutAmount?: number | string
  outHouseDTO?: House | null
  additional?: object | null
}

/** Returns a new line for counted goods that the warehouse has no line of yet. */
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
