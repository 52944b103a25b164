import { openFromNotification, router } from '@/core/router'
import { $qyAuth } from '@/core/state/auth'
import { $qyEventBus } from './eventBus'
import { attempt, inTime } from './native/attempt'
import { countNotification, type NotificationExtras, type OpenNotificationEvent } from './native/push'
import { debug, warnMissing } from './native/refusal'
import { shell } from './shell'

const REGISTRATION_INTERVAL = 1000

/** The push service's id for this device; empty until the device is registered. */
export let registrationID = ''

async function askRegistrationId(): Promise<void> {
  registrationID = await inTime(attempt(shell.push, (service) => service.registrationId())).catch(() => '')
  if (!registrationID) setTimeout(askRegistrationId, REGISTRATION_INTERVAL)
}

function startPush(): void {
  if (!shell.push) return warnMissing('jpush.init')
  try {
    shell.push.start()
  } catch (error) {
    // The service may be running already, and then has an id all the same.
    debug(`jpush.init ${error}`)
  }
  setTimeout(askRegistrationId, REGISTRATION_INTERVAL)
}

/** A notification that was tapped on the sign-in screen, where its bill can't be opened yet. */
let held: NotificationExtras | undefined

export function handleOpenNotification(extras: NotificationExtras | undefined): void {
  const { path, matched } = router.currentRoute.value
  if (!extras || !matched.length) return debug('openNotification: no extras or no screen yet')

  const isReceipt = extras.billType === 'stockInBill'
  if (path === '/login') {
    held = isReceipt ? extras : undefined
  } else if (isReceipt && $qyAuth('shopStockInBill')) {
    void openFromNotification({ path: '/stockInBillDetails', query: { orderId: extras.billId } })
  } else if (path === '/main/home') {
    $qyEventBus.emit('refreshTodoTypes')
  } else {
    void openFromNotification('/main/home')
  }
}

/** Opens the notification that was tapped before the sign-in. */
export function openHeldNotification(): void {
  const extras = held
  held = undefined
  if (extras) handleOpenNotification(extras)
}

/** The shell starts the push service, which dispatches its events on the document. */
export function listenPushEvents(): void {
  document.addEventListener('deviceready', startPush)
  document.addEventListener('jpush.openNotification', (event: OpenNotificationEvent) =>
    handleOpenNotification(event.extras),
  )
  document.addEventListener('jpush.receiveNotification', countNotification)
  document.addEventListener('jpush.receiveMessage', countNotification)
}
