import { issueGoods } from '@/bill-common/quick-issue/issueGoods'
import { issueOnce } from '@/bill-common/quick-issue/quickIssue'
import { callApi } from '@/server'
import { lineCell } from './lineCell'
import { houseOf, type Bill } from './record'

/** Issues received goods to a department of the bill's organisation. */
export const issueQuickly = (bill: Bill): Promise<unknown> =>
  issueGoods(bill.lines, {
    shopId: bill.header.shopDTO?.id,
    houseOf,
    cell: lineCell(bill, { isReadOnly: () => true }),
    issue: (order) =>
      issueOnce(bill, order, (sent) =>
        callApi<{ message?: string }>('stockInBill.quickAccess', { data: { billId: bill.id, ...sent } }),
      ),
  })
