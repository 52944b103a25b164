import { approval } from './j4Bill'
import { get, search } from './rows'

const userOf = '/accounts/{shopId}/users/{userId}'

export const insideMoveBill = {
  ...approval('insideMoveBill'),
  getHouseManagedStatus: get(`${userOf}/houses/`),
  getBusinessTypes: get(`${userOf}/businessTypes`, { m: 'list4InsideMoveBillEdit' }),
  /** The server uses the loss report's `m` here too. */
  insideMoveBillFood: search(`${userOf}/insideMoveBillDetails`, { m: 'breakBillFood' }),
}
