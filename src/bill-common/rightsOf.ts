import { $qyAuth, $qySysAuth } from '@/core/state/auth'

/**
 * What the signed-in user may do with a type of bills, and which of its optional behaviours are switched on:
 *
 *   const { can, isOn } = rightsOf('shopOrderBill')
 *   can('save') && isOn('editWorkDate')
 */
export const rightsOf = (billType: string) => ({
  can: (code: string): boolean => $qyAuth(`${billType}.${code}`),
  isOn: (code: string): boolean => $qySysAuth(`${billType}.${code}`),
})
