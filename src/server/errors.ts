import { isLost, refusalOf, type ErrorRecord } from '@/core/pure/envelope'
import { router } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { $qyToast, markShown, showAlert, showConfirm, SignedOut, Stopped } from '@/ui/messages'

async function signInAgain(message: string): Promise<never> {
  // Stops notifications for this user on this device; the sign-in goes on even if that fails.
  $qyNative.jpushCleanAlias().catch(() => {})
  // `keepsPlace` prevents other dialogs from replacing the alert: the user would stay on a screen where every
  // request fails.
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

/** Shows a failed call to the user. Rejects with `Stopped` if the caller must not go on. */
export async function handleApiError(failure: ErrorRecord | Stopped): Promise<void> {
  if (failure instanceof Stopped) throw failure
  await show(failure).catch((stopped: unknown) => {
    // The alert may have been replaced by another dialog. The caller must still learn that the answer was lost: it looks
    // for the effect of the request before it sends another one.
    if (!isLost(failure)) throw stopped
  })
  markShown(failure)
}

/** Returns the server's refusal of a check. A lost answer is none: it is shown, and ends the action. */
export async function refusalOfCheck(failure: unknown): Promise<ErrorRecord> {
  const refusal = refusalOf(failure)
  if (!isLost(refusal)) return refusal
  await handleApiError(refusal)
  throw new Stopped()
}
