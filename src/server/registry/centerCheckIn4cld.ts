import { get, search } from './rows'

// The server spells it "Bll".
const bills = '/accounts/{shopId}/centerCheckInBll4cld'

export const centerCheckIn4cld = {
  getOrderListData: search(`${bills}/users/{userId}`),
  getOrderDetails: get(`${bills}/{billId}`),
}
