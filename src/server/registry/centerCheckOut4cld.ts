import { get, search } from './rows'

// The server spells it "Bll".
const bills = '/accounts/{shopId}/centerCheckOutBll4cld'

export const centerCheckOut4cld = {
  getOrderListData: search(`${bills}/users/{userId}`),
  getOrderDetails: get(`${bills}/{billId}`),
}
