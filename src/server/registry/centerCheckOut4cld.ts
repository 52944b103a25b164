import { get, post } from './rows'

// "Bll" is how the server spells it.
const bills = '/accounts/{shopId}/centerCheckOutBll4cld'

export const centerCheckOut4cld = {
  getOrderListData: post(`${bills}/users/{userId}`),
  getOrderDetails: get(`${bills}/{billId}`),
}
