import { put, search } from './rows'

// The server wants the user's organisation in the place of the user.
const goodsOfCustomer = search('/accounts/{accountId}/users/{shopId}/salesoutbilldetails/{customerId}')

interface Sale {
  /** The selling store. */
  shopId: string | number
  customerId: string | number
}

export const salesOut = {
  getGoodsList: ({ shopId, customerId }: Sale) => goodsOfCustomer(shopId, customerId),
  getBill4MoneyIsZero: put('/accounts/{shopId}/salesout/users/{userId}', { m: 'getBill4MoneyIsZero' }),
}
