/*
 * Asks for suppliers of the user's own organisation; callers pass no id.
 */
import { get } from './rows'

export const j4suppliers = {
  getListByKeyword: get('/accounts/{shopId}/users/{userId}/suppliers', { m: 'getListByKeyword' }),
}
