import { cloudBill } from './cloudBill'
import { get, post, put, search } from './rows'

const bills = '/accounts/{shopId}/centerCheckBill4cld'
const bill = `${bills}/{billId}/users/{userId}` as const

// The server has no per-bill functions for stocktakes.
const { getBillOtherAuth: _, ...shared } = cloudBill('centerCheckBill4cld')

export const centerCheckBill4cld = {
  ...shared,
  getSystemParams: get(`${bills}/sysparams`),
  getCheckTypeList: search(`${bills}/checkType`),
  checkMulity: put(
    `${bills}/users/{userId}`,
    { m: 'batchCheck', unScanItemFlag: '{unScanItemFlag}' },
    { args: ['unScanItemFlag?'], responseComplete: true },
  ),

  // The server expects the user's id in place of the organisation's.
  getItemClass: search('/accounts/{userId}/centerCheckBill4cld/checkplan/itemstypes'),
  getSuperadditionItemClass: search('/accounts/{userId}/centerCheckBill4cld/additional/itemstypes'),
  getItemByClass: search(`${bills}/checkplan/items`),
  getSuperadditionItemByClass: search(`${bills}/additional/items`),
  getItemDetaiData: search(`${bills}/checkplan/items/details`),
  getItemByBarCode: search('/accounts/{shopId}/users/{userId}/common/scancode', {}, { autoErrorMsg: false }),
  scanCode: search(`${bills}/scancode`),

  // Sends the whole bill each time.
  saveOrder: post(bills),
  saveOrderSilence: post(bills, {}, { loading: false }),
  checkOrder: put(
    bill,
    { m: 'examineBill', unScanItemFlag: '{unScanItemFlag}' },
    { args: ['billId', 'unScanItemFlag?'] },
  ),
  checkAgain: put(bill, { m: 'reCheckBill' }),
  unReCheck: put(bill, { m: 'unReCheckBill' }),

  importMustItem: put(bill, { m: 'mustCheck' }),
  importCheckItem: put(bill, { m: 'importCheck' }),
  checkAccount: put(bill, { m: 'changeFactNum', flag: '1' }),
  checkZero: put(bill, { m: 'changeFactNum', flag: '0' }),
  // A refusal becomes a question to the user, so the screen shows it.
  checkValidate: get(bill, { m: 'validate4Check' }, { autoErrorMsg: false }),
  canAddItem: get(bill, { m: 'validate4Add' }),
}
