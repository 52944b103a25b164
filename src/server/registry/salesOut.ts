import { put, search } from './rows'

// The server expects the user's organisation in place of the user's id.
const goodsOfCustomer = search('/accounts/{accountId}/users/{shopId}/salesoutbilldetails/{customerId}')

interface Sale {
  /** The selling store's id. */
  shopId: string | number
  customerId: string | number
}

export const salesOut = {
  getGoodsList: ({ shopId, customerId }: Sale) => goodsOfCustomer(shopId, customerId),
  getBill4MoneyIsZero: put('/accounts/{shopId}/salesout/users/{userId}', { m: 'getBill4MoneyIsZero' }),
}
