import type { RouteLocationRaw } from 'vue-router'
import { closeTopmost, router } from '@/core/router'
import { getHistoryArr } from '@/core/state/popupStack'
import { $qyEventBus } from './eventBus'
import { countNotification, type NotificationExtras, type OpenNotificationEvent } from './native/push'
import { debug, warnMissing } from './native/refusal'
import { shell } from './shell'

const REGISTRATION_INTERVAL = 1000

/** Names this device to the push service; empty until the service has registered it. */
export let registrationID = ''

async function askRegistrationId(): Promise<void> {
  registrationID = (await shell.push?.registrationId().catch(() => '')) ?? ''
  if (!registrationID) setTimeout(askRegistrationId, REGISTRATION_INTERVAL)
}

function startPush(): void {
  if (!shell.push) return warnMissing('jpush.init')
  shell.push.start()
  setTimeout(askRegistrationId, REGISTRATION_INTERVAL)
}

/** Closes what lies over the screen first: the router would do only that, and the tap would be lost. */
function goFromAnywhere(target: RouteLocationRaw): void {
  const screen = router.currentRoute.value
  // Counted, since closing may bring up a question.
  for (let open = getHistoryArr().length + 2; open > 0; open--) closeTopmost(screen, screen)
  void router.push(target)
}

export function handleOpenNotification(extras: NotificationExtras | undefined): void {
  const { path, matched } = router.currentRoute.value
  if (!extras || !matched.length) return debug('openNotification: no extras or no screen yet')

  if (extras.billType === 'stockInBill') {
    goFromAnywhere({ path: '/stockInBillDetails', query: { orderId: extras.billId } })
  } else if (path === '/main/home') {
    $qyEventBus.emit('refreshTodoTypes')
  } else if (path !== '/login') {
    goFromAnywhere('/main/home')
  }
}

/** The push service starts with the shell and reports on the document. */
export function listenPushEvents(): void {
  document.addEventListener('deviceready', startPush)
  document.addEventListener('jpush.openNotification', (event: OpenNotificationEvent) =>
    handleOpenNotification(event.extras),
  )
  document.addEventListener('jpush.receiveNotification', countNotification)
  document.addEventListener('jpush.receiveMessage', countNotification)
}
