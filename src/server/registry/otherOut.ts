import { post } from './rows'

export const otherOut = {
  getGoodsListByScan: post('/accounts/{accountId}/users/{userId}/salesoutbilldetails'),
}
