import { get, put, search } from './rows'

const userAt = '/accounts/{accountId}/users/{userId}'
const bill = '/accounts/{shopId}/distributionOutBills/billId/{billId}'
const billOfUser = `${bill}/users/{userId}` as const

const housesOfGoods = get(`${bill}/goodsId/{goodsId}/users/{userId}`, { m: 'getHouse4NoEnoughAmountGoods' })

export const uniformDistributionOutBill = {
  // Operations that assign lines to other warehouses of the centre if the chosen one has too little.
  noEnoughAmountIsExist: get(bill, { m: 'noEnoughAmountIsExist' }),
  getNoEnoughAmountGoodsList: get(billOfUser, { m: 'getNoEnoughAmountGoodsList' }),
  getHouse4NoEnoughAmountGoods: ({ orderId, goodsId }: Record<'orderId' | 'goodsId', string | number>) =>
    housesOfGoods(orderId, goodsId),
  getHouseList4UniformNoEnoughSet: get(billOfUser, { m: 'getHouseList4UniformNoEnoughSet' }),
  getOutHouseGidAmount: put(billOfUser, { m: 'getOutHouseGidAmount' }, { data: [] }),
  createUniform: put(billOfUser, { m: 'createUniform' }, { data: [] }),

  getTCHouse: get(`${userAt}/houses`),
  getGoodsList: search(`${userAt}/distributionOutDetails`),
}
