import { qyDebug } from '@/core/pure/values'
import { $qyToast, Stopped } from '@/ui/messages'

export const debug = qyDebug('qyNative')

export const warnMissing = (facility: string): void => debug(`浏览器环境下无法使用${facility}功能`)

/** Tells the user why the device said no, and ends the action. */
export function refuse(reason: string): never {
  void $qyToast.fail(reason)
  throw new Stopped()
}
