import type { Page } from '@playwright/test'

/** Simulates a tap on a notification, as the push service reports it. */
export const openNotification = (page: Page, extras: object = {}) =>
  page.evaluate((given) => {
    document.dispatchEvent(Object.assign(new Event('jpush.openNotification'), { extras: given }))
  }, extras)
