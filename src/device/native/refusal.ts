import { endWithoutResult } from '@/core/pure/never'
import { qyDebug } from '@/core/pure/values'
import { $qyToast } from '@/ui/messages'

export const debug = qyDebug('qyNative')

export const warnMissing = (facility: string): void => debug(`浏览器环境下无法使用${facility}功能`)

/** Tells the user why the device said no; the caller's next step doesn't run. */
export function refuse(reason: string): Promise<never> {
  void $qyToast.fail(reason)
  return endWithoutResult()
}
