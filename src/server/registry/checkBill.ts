import { get, search } from './rows'

export const checkBill = {
  list4AddCheckDetailPlan: search('/accounts/{accountId}/users/{userId}/goods', {
    m: 'list4AddCheckDetailPlan',
  }),
  getBusinessTypes: get('/accounts/{shopId}/users/{userId}/businessTypes', { m: 'list4CheckBill4Edit' }),
}
