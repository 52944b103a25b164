import { approval } from './j4Bill'
import { get, search } from './rows'

const userOf = '/accounts/{shopId}/users/{userId}'

export const insideMoveBill = {
  ...approval('insideMoveBill'),
  getHouseManagedStatus: get(`${userOf}/houses/`),
  getBusinessTypes: get(`${userOf}/businessTypes`, { m: 'list4InsideMoveBillEdit' }),
  /** Shares its `m` with the loss report. */
  insideMoveBillFood: search(`${userOf}/insideMoveBillDetails`, { m: 'breakBillFood' }),
}
