import { shell, type PushService } from '../shell'
import { debug, warnMissing } from './refusal'

/** The data that the server attaches to a notification. */
export interface NotificationExtras {
  billType?: string
  billId?: string
}

/** The push service dispatches this event on the document. */
export interface OpenNotificationEvent extends Event {
  extras?: NotificationExtras
}

let badge = 0

function setBadge(count: number): void {
  badge = count
  if (!shell.push) return warnMissing('jpush.setBadge')
  try {
    shell.push.setBadge(count)
  } catch (error) {
    debug(`jpush.setBadge ${error}`)
  }
}

export const countNotification = (): void => setBadge(badge + 1)

/** Calls the push service, or returns `answer` if the device has none. */
async function register<Answer>(
  operation: string,
  call: (push: PushService) => Promise<Answer>,
  answer: Answer,
): Promise<Answer> {
  if (shell.push) return call(shell.push)
  warnMissing(`jpush.${operation}`)
  return answer
}

export const push = {
  jpushSetBadge: setBadge,
  jpushSetAlias: (alias: string) => register('setAlias', (service) => service.setAlias(1, alias), alias),
  jpushCleanAlias: () => register('deleteAlias', (service) => service.deleteAlias(2), undefined),
  jpushCleanTag: () => register('cleanTags', (service) => service.cleanTags(3), undefined),
  jpushSetTag: (tags: string[]) => register('setTags', (service) => service.setTags(4, tags), tags),

  /** Simulates a tap on a notification with these extras. */
  fireOpenNotification(extras: NotificationExtras): void {
    document.dispatchEvent(Object.assign(new Event('jpush.openNotification'), { extras }))
  },
}
