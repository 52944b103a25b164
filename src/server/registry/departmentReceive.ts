import { approval } from './j4Bill'
import { get } from './rows'

export const departmentReceive = {
  ...approval('departmentReceive'),
  getHouses4DepartmentBill: get('/accounts/{accountId}/users/{userId}/houses', {
    m: 'getHouses4DepartmentBill',
  }),
}
