import type { ErrorRecord } from '@/core/pure/envelope'
import { endWithoutResult } from '@/core/pure/never'
import { router } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { $qyToast, showAlert, showConfirm } from '@/ui/messages'

async function signInAgain(message: string): Promise<never> {
  // Pushes for this user must not reach the device any more; whether that worked changes nothing here.
  $qyNative.jpushCleanAlias().catch(() => {})
  // Without its place a displaced alert would leave the user on a screen where every request fails.
  await showAlert({ message, keepsPlace: true })
  store.SET_LOGINER({ loginFlag: '' })
  void router.replace('/login')
  return endWithoutResult()
}

/**
 * Shows a failed call to the user. Completes when the call may fail with its record, and never when
 * the call ends without result.
 */
export function handleApiError({ errorCode, message }: ErrorRecord): Promise<void> {
  const text = String(message ?? '')
  switch (errorCode) {
    case '403':
      return signInAgain('您的账号已在其他设备上登陆')
    case '402':
      return signInAgain('登录超时，请重新登录！')
    case '405':
      return $qyToast.fail('单据正在被处理，请稍后操作...')
    case 'isToContinue':
    case 'isToContinue4Tax':
      return showConfirm({ message: text }).catch(() => endWithoutResult())
    default:
      return showAlert({ message: text })
  }
}
