import type { BillFunction, BillSwitch, BillType } from '@/core/pure/permissionTables'
import { $qyAuth, $qySysAuth } from '@/core/state/auth'

/**
 * What the signed-in user may do with a type of bills, and which of its optional behaviours are switched on:
 *
 *   const { can, isOn } = rightsOf('shopOrderBill')
 *   can('save') && isOn('editWorkDate')
 */
export const rightsOf = <Type extends BillType>(billType: Type) => ({
  can: (code: BillFunction<Type>): boolean => $qyAuth(`${billType}.${code}`),
  isOn: (code: BillSwitch<Type>): boolean => $qySysAuth(`${billType}.${code}`),
})
