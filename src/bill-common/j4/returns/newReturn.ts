import type { Step } from '../../actions'
import { liveLines, sentLines } from '../../lines'
import type { BillEditor } from '../../useBillEditor'
import { createSteps } from '../j4Actions'
import type { J4Family } from '../j4Family'
import { newHeader, ownShop } from '../newHeader'
import type { ReturnHeader, ReturnLine } from './returnLine'

/** The header of a new return. A store returns its own goods. */
export const newReturn = (): ReturnHeader => ({
  ...newHeader(),
  businessTypeDTO: {},
  manualCode: '',
  rdcDTO: {},
  shopDTO: ownShop(['0']),
})

interface NewReturn<Bill> {
  /** Offered in the place of a bill without lines. */
  addLines: (bill: Bill) => unknown
  /** Run behind the question. */
  checks?: readonly Step<Bill>[]
}

/** What the button of a create screen does. The lines travel twice: as those to add, and as the bill's. */
export const createReturnSteps = <Header extends ReturnHeader, Line extends ReturnLine>(
  family: J4Family<Header, Line>,
  options: NewReturn<BillEditor<Header, Line>>,
) =>
  createSteps(family, {
    ...options,
    more: (_header, lines) => ({ details: sentLines(liveLines(lines), 'goodsUUid') }),
  })
