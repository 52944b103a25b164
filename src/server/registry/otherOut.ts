/*
 * Searches sales lines in the organisation that the caller names.
 */
import { search } from './rows'

export const otherOut = {
  getGoodsListByScan: search('/accounts/{accountId}/users/{userId}/salesoutbilldetails'),
}
