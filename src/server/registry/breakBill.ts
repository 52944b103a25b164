import { approval } from './j4Bill'
import { get, search } from './rows'

const bills = '/accounts/{shopId}/breakBills'

export const breakBill = {
  ...approval('breakBills'),
  checkUseApprovalByBill: get(
    `${bills}/users/{userId}`,
    { m: 'checkUseApprovalByBill' },
    { autoErrorMsg: false },
  ),
  breakBillFood: search(`${bills}/details`, { m: 'breakBillFood' }),
}
