import { newLineKey } from '@/core/pure/keys'
import { deepCopy } from '@/core/pure/records'
import { create, reload, runSteps, say, send, showCreated, type Run, type Step } from '../../actions'
import { store } from '@/core/state/store'
import type { BillLine, House } from '../../lines'
import type { BillEditor } from '../../useBillEditor'
import { endFailed, SignedOut } from '@/ui/messages'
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
  count: (storeHalfway: (lines: Line[]) => Promise<Line[]>) => Promise<Line[]>,
): Promise<void> {
  const { id } = bill
  /** Takes the counts out of the bill again that the server has refused. */
  let putBack: (() => void) | undefined
  /** Puts back the last open version of the bill. */
  let startAgain = bill.keep()

  function take(lines: Line[]): void {
    putBack ??= bill.keep()
    // If others have closed the bill, its last open version returns first: the next save then names the counts as lost.
    if (!bill.isEditable()) startAgain()
    bill.lines = lines
  }

  /**
   * Stores the bill while the user is still counting, and returns its lines. If that fails, they are the present ones of
   * the server, with the user's counts on top, and the next save stores these.
   */
  async function storeHalfway(lines: Line[]): Promise<Line[]> {
    const run: Run = {}
    const earlier = bill.unread()
    let isStored = false
    take(deepCopy(lines))
    try {
      await save(bill, run)
      isStored = true
      await bill.goOn(run.madeId)
    } catch (failure) {
      if (failure instanceof SignedOut) throw failure
      endFailed(failure)
    } finally {
      // Counts that the server has, or may have, stay in the bill.
      const last = bill.unread()
      if (isStored || (last && last !== earlier)) putBack = bill.keep()
    }
    // If others have closed the bill, the counts stay on the page: the next save stores them if it is open again.
    if (!isStored && !bill.isEditable()) return lines
    startAgain = bill.keep()
    return bill.lines
  }

  try {
    take(await count(storeHalfway))
  } catch (declined) {
    putBack?.()
    if (bill.id !== id) await runSteps(bill, left)
    else if (id && putBack) await bill.refreshBehind()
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
