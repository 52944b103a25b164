import { shell } from '../shell'
import { warnMissing } from './refusal'

/** What the server attaches to a notification. */
export interface NotificationExtras {
  billType?: string
  billId?: string
}

/** The push service reports on the document. */
export interface OpenNotificationEvent extends Event {
  extras?: NotificationExtras
}

let badge = 0

function setBadge(count: number): void {
  badge = count
  if (shell.push) shell.push.setBadge(count)
  else warnMissing('jpush.setBadge')
}

export const countNotification = (): void => setBadge(badge + 1)

/** Without a push service there is nothing to register, and the caller goes on. */
async function skip<T>(operation: string, answer: T): Promise<T> {
  warnMissing(`jpush.${operation}`)
  return answer
}

export const push = {
  jpushSetBadge: setBadge,
  jpushSetAlias: (alias: string) => shell.push?.setAlias(1, alias) ?? skip('setAlias', alias),
  jpushCleanAlias: () => shell.push?.deleteAlias(2) ?? skip('deleteAlias', undefined),
  jpushCleanTag: () => shell.push?.cleanTags(3) ?? skip('cleanTags', undefined),
  jpushSetTag: (tags: string[]) => shell.push?.setTags(4, tags) ?? skip('setTags', tags),

  /** Acts as if the user had tapped a notification with these extras. */
  fireOpenNotification(extras: NotificationExtras): void {
    document.dispatchEvent(Object.assign(new Event('jpush.openNotification'), { extras }))
  },
}
