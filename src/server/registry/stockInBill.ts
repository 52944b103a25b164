import { approval } from './j4Bill'
import { get, put, search } from './rows'

const bills = '/accounts/{shopId}/stockinbills'
const bill = `${bills}/{billId}/users/{userId}` as const

export const stockInBill = {
  ...approval('stockinbills'),
  quickAccess: put(`${bills}/users/{userId}`, { m: 'quickAccess' }),
  refreshAccounts: put(bill, { m: 'refreshAccounts' }),
  setEdiForInAmount: put(bill, { m: 'setEdiForInAmount' }),

  // Supplier evaluations; the other receiving bills use them too.
  getEvaluate: search(`${bills}/evaluate/{billId}`),
  evaluateAll: search(`${bills}/evaluateAll/{billType}`),
  checkEvaluate: put(bills, { m: 'checkEvaluate' }, { autoErrorMsg: false }),
  saveEvaluate: put(`${bills}/users/{userId}`, { m: 'saveEvaluate' }),
  batchEvaluate: put(`${bills}/users/{userId}`, { m: 'batchEvaluate' }),

  // Checks before an audit: the screen turns a failure into a question.
  getCheckNotWorkDate: get(bills, { m: 'getCheckNotWorkDate' }, { autoErrorMsg: false }),
  getCheckOverTime: get(bills, { m: 'getCheckOverTime' }, { autoErrorMsg: false }),
}
