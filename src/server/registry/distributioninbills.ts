import { put } from './rows'

export const distributioninbills = {
  quickAccess: put('/accounts/{shopId}/distributioninbills/users/{userId}', { m: 'quickAccess' }),
}
