import type { Step } from '../../actions'
import { liveLines, sentLines } from '../../lines'
import type { BillEditor } from '../../useBillEditor'
import { createSteps } from '../j4Actions'
import type { J4Family } from '../j4Family'
import { newHeader, ownShop } from '../newHeader'
import type { ReturnHeader, ReturnLine } from './returnLine'

/** Returns the header of a new return. Users of a store return its own goods. */
export const newReturn = (): ReturnHeader => ({
  ...newHeader(),
  businessTypeDTO: {},
  manualCode: '',
  rdcDTO: {},
  shopDTO: ownShop(['0']),
})

interface NewReturn<Bill> {
  /** Offered when the bill has no lines. */
  addLines: (bill: Bill) => unknown
  /** Run after the question. */
  checks?: readonly Step<Bill>[]
}

/** The steps of a create screen's button. The server wants the lines twice: as added ones, and as `details`. */
export const createReturnSteps = <Header extends ReturnHeader, Line extends ReturnLine>(
  family: J4Family<Header, Line>,
  options: NewReturn<BillEditor<Header, Line>>,
) =>
  createSteps(family, {
    ...options,
    more: (_header, lines) => ({ details: sentLines(liveLines(lines), 'goodsUUid') }),
  })
