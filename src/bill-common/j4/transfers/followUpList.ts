import { auditTab, auditTicked, businessPeriod, goodsRow, j4List, numberRow, type J4Form } from '../j4List'
import type { BillListDefinition } from '../../bill-list/useBillList'
import type { J4Family } from '../j4Family'
import type { J4Header } from '../j4Header'
import type { BillLine } from '../../lines'
import type { Row } from '@/ui/rows/rows'
import type { TransferSides } from './sides'

export interface ListedFollowUp extends J4Header, TransferSides {
  id: string
  checked?: boolean
  sumAmount?: number
}

/** The list of shipments or receipts, which the server makes from an application. `rows` choose both sides. */
export const followUpList = <Header extends J4Header, Line extends BillLine>(
  family: J4Family<Header, Line>,
  dateLabel: string,
  rows: Row<J4Form>[],
): BillListDefinition<ListedFollowUp, J4Form> => ({
  ...j4List<Header, Line, ListedFollowUp>(family, {
    tabs: [auditTab],
    periods: [businessPeriod(dateLabel)],
    rows: [...rows, goodsRow, numberRow],
  }),
  batch: [auditTicked(family, { reloadsRefused: true })],
})
