import { holdsPermission } from '../pure/permissions'
import type { BillFunction, BillSwitch, BillType } from '../pure/permissionTables'
import { store } from './store'

/**
 * Whether the user may use a function ("shopOrderBill.save"), or any function of a bill type
 * ("shopOrderBill").
 */
export const $qyAuth = <Type extends BillType>(code: Type | `${Type}.${BillFunction<Type>}`): boolean =>
  holdsPermission(store.auth.billAuth, code)

/** Whether an optional behaviour ("breakBill.sysEnableApproval") is switched on. */
export const $qySysAuth = <Type extends BillType>(code: `${Type}.${BillSwitch<Type>}`): boolean =>
  holdsPermission(store.auth.billSysAuth, code)
