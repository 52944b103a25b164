import { cloudBill } from './cloudBill'
import { post, put } from './rows'

const bills = '/accounts/{shopId}/applyBill'

// A requisition is audited once.
const { checkAgain: _, unReCheck: __, ...shared } = cloudBill('applyBill')

export const stockApplyBill4cld = {
  ...shared,
  getAccountListData: post(`${bills}/users/{userId}/centerInUsers`),
  getItemByClass: post('/accounts/{accountId|shopId}/applyBill/users/{userId}/centerInDetails'),
  copyOrder: put(`${bills}/{billId}/users/{userId}`, { userId: '{userId}', m: 'copyBill' }),
}
