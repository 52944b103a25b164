/*
 * Looks up items by scanned code within the user's own organisation.
 */
import { search } from './rows'

export const itemSearch4cld = {
  scanCode: search('/accounts/{shopId}/item/scancode'),
}
