import { del, filePost, get, post, put, search } from './rows'

/**
 * The operations that nearly every kind of cloud bill has. A namespace spreads them, then
 * adds or overrides its own.
 */
export function cloudBill(resource: string) {
  const bills = `/accounts/{shopId}/${resource}` as const
  const bill = `${bills}/{billId}` as const
  const operate = (m: string) => put(`${bill}/users/{userId}`, { m })

  return {
    getOrderListData: search(`${bills}/users/{userId}`),
    getBillOtherAuth: get(`${bills}/function/{billId}`),
    createOrder: post(bills),
    getOrderDetails: get(bill),
    saveOrder: operate('modify'),
    submitOrder: operate('submitBill'),
    returnOrder: operate('returnBill'),
    checkOrder: operate('examineBill'),
    uncheckOrder: operate('examineBackBill'),
    checkAgain: operate('reCheck'),
    unReCheck: operate('unReCheck'),
    deleteOrder: del(`${bill}/users/{userId}`),
    checkMulity: put(`${bills}/users/{userId}`, { m: 'batchCheck' }),
  }
}

const attachment = { entityName: 'StoreBill', id: '{billId}' }

export const uploadFile = filePost('/hsm/upload', attachment, { args: ['billId'] })
export const deleteFile = del('/hsm/delete', { ...attachment, billfilesId: '' }, { args: ['billId'] })
