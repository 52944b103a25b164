import { cloudBill, deleteFile, uploadFile } from './cloudBill'
import { get, put, search } from './rows'

const bills = '/accounts/{shopId}/distributionOutBills'
const bill = `${bills}/{billId}/users/{userId}` as const

export const distributionOutBill4cld = {
  ...cloudBill('distributionOutBills'),
  getSystemParams: get(`${bills}/sysparams`),
  getInShopListData: get('/accounts/{shopId}/users/{userId}/shopsByRdc'),
  getRdcListData: get('/accounts/{shopId}/users/{userId}/rdcs'),
  getBillTypeListData: get('/accounts/{shopId}/users/{userId}/businessTypes'),
  getItemClass: get('/accounts/{accountId}/users/{userId}/goodTypes'),
  getItemByClass: search('/accounts/{accountId}/users/{userId}/distributionOutDetails'),
  checkMulity: put(
    `${bills}/users/{userId}`,
    { m: 'batchCheck', unScanItemFlag: '{unScanItemFlag}' },
    { args: ['unScanItemFlag?'] },
  ),
  checkMulityByBusinessDate: put(
    `${bills}/users/{userId}`,
    { m: 'batchCheck', resetDate: '{resetDate}', unScanItemFlag: '{unScanItemFlag}' },
    { args: ['resetDate?', 'unScanItemFlag?'] },
  ),
  checkOrder: put(bill, { m: 'editAndCheck' }),
  checkOrderByBusinessDate: put(
    bill,
    { m: 'editAndCheck', resetDate: '{resetDate}' },
    { args: ['billId', 'resetDate?'] },
  ),
  uncheckOrder: put(bill, { m: 'unCheck' }),
  copyOrder: put(`${bills}/{billId}`, { userId: '{userId}', m: 'copy' }),
  scanCode: search('/accounts/{shopId}/users/{userId}/distributionOutDetails/scancode'),
  sortingOrder: put(bill, { m: 'updateSortingState' }),
  sortingMulity: put(`${bills}/users/{userId}`, { m: 'batchUpdateSortingState' }),
  uploadFile,
  deleteFile,
  calculateCurrentInventory: get('/users/{userId}/common/balance/amount/{billId}'),
}
