import type { BillFunction, BillSwitch, BillType } from '@/core/pure/permissionTables'
import { $qyAuth, $qySysAuth } from '@/core/state/auth'

export interface Rights<Type extends BillType> {
  /** Whether the user may use a function, such as "save". */
  can(code: BillFunction<Type>): boolean
  /** Whether an option is switched on, such as "editWorkDate". */
  isOn(code: BillSwitch<Type>): boolean
}

/**
 * What the signed-in user may do with a type of bills, and which of its optional behaviours are switched on:
 *
 *   const { can, isOn } = rightsOf('shopOrderBill')
 *   can('save') && isOn('editWorkDate')
 */
export const rightsOf = <Type extends BillType>(billType: Type): Rights<Type> => ({
  can: (code) => $qyAuth(`${billType}.${code}`),
  isOn: (code) => $qySysAuth(`${billType}.${code}`),
})
