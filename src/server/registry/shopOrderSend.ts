/*
 * Builds the dispatch requests, plus the supplier and centre lists that go with them.
 */
import { get, put } from './rows'

const userOf = '/accounts/{shopId}/users/{userId}'
/**
 * The path names no bill, so these rows take no arguments. The key needn't equal `m`:
 * `refreshRightDefaultSupplier` sends `pageList4SendSetSupplier`.
 */
const operate = (m: string) => put('/accounts/{shopId}/shoporders/users/{userId}', { m })

/** How a centre dispatches the orders of stores. */
export const shopOrderSend = {
  saveSendDetails: operate('saveSendDetails'),
  goodsNoSend: operate('goodsNoSend'),
  batchGoodsNoSend: operate('batchGoodsNoSend'),
  goodsSend: operate('goodsSend'),
  refreshRightDefaultSupplier: operate('pageList4SendSetSupplier'),
  getGoodsSupplier: get(`${userOf}/suppliers`, { m: 'getGoodsSupplier' }),
  getListCenter4ShopOrderSend: get(`${userOf}/shops`, { m: 'getListCenter4ShopOrderSend' }),
}
