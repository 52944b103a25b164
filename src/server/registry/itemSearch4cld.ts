import { post } from './rows'

export const itemSearch4cld = {
  scanCode: post('/accounts/{shopId}/item/scancode'),
}
