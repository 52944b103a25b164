/*
 * Reads two warehouse lists from one path; `m` tells the server which.
 */
import { get } from './rows'

const houses = '/accounts/{shopId}/users/{userId}/houses'

export const j4house = {
  getHouseListForGoodsSend: get(houses, { m: 'getHouseListForGoodsSend', selAll: 'on' }),
  listAllOrByIdForShop: get(houses, { m: 'listAllOrByIdForShop' }),
}
