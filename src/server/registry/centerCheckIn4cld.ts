import { get, search } from './rows'

// "Bll" is how the server spells it.
const bills = '/accounts/{shopId}/centerCheckInBll4cld'

export const centerCheckIn4cld = {
  getOrderListData: search(`${bills}/users/{userId}`),
  getOrderDetails: get(`${bills}/{billId}`),
}
