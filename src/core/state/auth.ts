import { holdsPermission } from '../pure/permissions'
import { store } from './store'

/** Whether the user may use a function ("shopOrderBill.save"), or anything of a bill type ("shopOrderBill"). */
export const $qyAuth = (code: string): boolean => holdsPermission(store.auth.billAuth, code)

/** Whether an optional behaviour ("breakBill.sysEnableApproval") is switched on. */
export const $qySysAuth = (code: string): boolean => holdsPermission(store.auth.billSysAuth, code)
