/*
 * Extends the shared cloud bill operations with those of receipts: audits with a choice, file
 * handling and item searches.
 */
import { cloudBill, deleteFile } from './cloudBill'
import type { Fields } from './request'
import { del, filePost, get, put, search } from './rows'

const bills = '/accounts/{shopId}/stockInBill'
/**
 * Without `as const` the type would be plain `string`, and `{billId}` would no longer be a typed
 * argument.
 */
const bill = `${bills}/{billId}/users/{userId}` as const

const itemsByBarCode = search('/accounts/{accountId}/stockInBill/users/{userId}/scancode')

interface BarCodeSearch {
  /** The organisation whose items are searched. */
  shopId: string | number
  query: Fields
}

/**
 * `args` replaces the names found in the path, so it must repeat `billId` beside the extra ones.
 * `checkOrderByBusinessDate('B', 1)` puts B in the path and 1 in `resetFlag`.
 */
export const stockInBill4cld = {
  ...cloudBill('stockInBill'),
  getSystemParams: get(`${bills}/sysparams`),
  getAccountListData: search(`${bills}/users/{userId}/centerInUsers`),
  getItemByClass: search('/accounts/{accountId}/stockInBill/users/{userId}/centerInDetails'),
  checkMulity: put(
    `${bills}/users/{userId}`,
    { m: 'batchCheck', unScanItemFlag: '{unScanItemFlag}' },
    { args: ['unScanItemFlag?'] },
  ),
  checkOrderByBusinessDate: put(
    bill,
    { m: 'examineBill', resetFlag: '{resetFlag}' },
    { args: ['billId', 'resetFlag?'] },
  ),
  copyOrder: put(bill, { userId: '{userId}', m: 'copyBill' }),
  uploadFile: filePost(
    '/hsm/upload',
    { entityName: 'StoreBill', id: '{billId}', fileName: '{fileName}' },
    { args: ['billId', 'fileName'] },
  ),
  deleteFile,
  deleteFile2: del(
    '/hsm/delete',
    { entityName: 'StoreBill', id: '{billId}', billfilesId: '', fileId: '{fileId}' },
    { args: ['billId', 'fileId'] },
  ),
  // The caller's `query` comes last to replace the empty one of the row.
  getItemByBarCode: ({ shopId, query }: BarCodeSearch) => ({ ...itemsByBarCode(shopId), query }),
  scanCode: search(`${bills}/scancode`),
}
