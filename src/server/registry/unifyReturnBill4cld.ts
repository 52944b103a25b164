import { cloudBill, deleteFile } from './cloudBill'
import { put } from './rows'

const bills = '/accounts/{shopId}/unifyReturn'

export const unifyReturnBill4cld = {
  ...cloudBill('unifyReturn'),
  checkMulity: put(
    `${bills}/users/{userId}`,
    { m: 'batchCheck', unScanItemFlag: '{unScanItemFlag}' },
    { args: ['unScanItemFlag?'] },
  ),
  checkOrderByBusinessDate: put(
    `${bills}/{billId}/users/{userId}`,
    { m: 'examineBill', resetFlag: '{resetFlag}' },
    { args: ['billId', 'resetFlag?'] },
  ),
  deleteFile,
}
