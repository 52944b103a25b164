import { approval } from './j4Bill'
import { get, post } from './rows'

const userOf = '/accounts/{shopId}/users/{userId}'

export const insideMoveBill = {
  ...approval('insideMoveBill'),
  getHouseManagedStatus: get(`${userOf}/houses/`),
  getBusinessTypes: get(`${userOf}/businessTypes`, { m: 'list4InsideMoveBillEdit' }),
  /** Shares its `m` with the loss report. */
  insideMoveBillFood: post(`${userOf}/insideMoveBillDetails`, { m: 'breakBillFood' }),
}
