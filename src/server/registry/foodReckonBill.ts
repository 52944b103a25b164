import { get } from './rows'

export const foodReckonBill = {
  selFoodList: get('/accounts/food', { m: 'selFoodList' }),
}
