import { qyDebug } from '@/core/pure/values'
import { $qyToast, Stopped } from '@/ui/messages'

export const debug = qyDebug('qyNative')

export const warnMissing = (facility: string): void => debug(`浏览器环境下无法使用${facility}功能`)

/** Shows why the device can't do it, and ends the action. */
export function refuse(reason: string): never {
  void $qyToast.fail(reason)
  throw new Stopped()
}
