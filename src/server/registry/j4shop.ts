/*
 * Reads a distribution centre or shops from one path, told apart by `m`.
 */
import { get } from './rows'

const shops = '/accounts/{shopId}/users/{userId}/shops'

export const j4shop = {
  getRdcByUserHouse: get(shops, { m: 'getRdcByUserHouse', selAll: 'on' }),
  getShopListHowever: get(shops, { m: 'getShopListHowever', selAll: 'on' }),
}
