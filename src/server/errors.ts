import type { ErrorRecord } from '@/core/pure/envelope'
import { router } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { $qyToast, markShown, showAlert, showConfirm, SignedOut, Stopped } from '@/ui/messages'

async function signInAgain(message: string): Promise<never> {
  // Pushes for this user must not reach the device any more; whether that worked changes nothing here.
  $qyNative.jpushCleanAlias().catch(() => {})
  // Without its place a displaced alert would leave the user on a screen where every request fails.
  const isFirst = await showAlert({ message, keepsPlace: true }).then(
    () => true,
    () => false,
  )
  if (isFirst) {
    store.SET_LOGINER({ loginFlag: '' })
    void router.replace('/login')
  }
  throw new SignedOut()
}

function show({ errorCode, message }: ErrorRecord): Promise<void> {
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
      return showConfirm({ message: text })
    default:
      return showAlert({ message: text })
  }
}

/** Shows a failed call to the user. Fails with `Stopped` when nothing more is to come of it. */
export async function handleApiError(failure: ErrorRecord | Stopped): Promise<void> {
  if (failure instanceof Stopped) throw failure
  await show(failure)
  markShown(failure)
}
