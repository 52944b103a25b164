import { approval } from './j4Bill'
import { get, put } from './rows'

const bills = '/accounts/{shopId}/stockPriceParity'

export const stockPriceParity = {
  ...approval('stockPriceParity'),
  getListByKeyword: get(bills, { m: 'getListByKeyword' }),
  getStockPriceParitySupplier: get(bills),
  refreshStockPriceParity: put(`${bills}/{billId}/users/{userId}`, { m: 'refreshStockPriceParity' }),
}
