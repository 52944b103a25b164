import { type AppType, getAppType } from '../pure/appType'
import * as dates from '../pure/dates'
import { createUUID } from '../pure/keys'
import {
  checkNumberPoint,
  formatNumByPoint,
  isEqualNumberString,
  toFixedParseNumber,
  toFixedZPX,
} from '../pure/numbers'
import * as platform from '../pure/platform'
import { deepCopy, qyDataVerification, sameRecord, toRawType } from '../pure/records'
import * as scrolling from '../pure/scrolling'
import * as timing from '../pure/timing'
import * as values from '../pure/values'
import { store } from './store'

const currentAppType = (address = store.netAddressX): AppType => getAppType(address)

/** The general utilities, under the names that screens and templates use. */
export const $qyUtils = {
  ...dates,
  ...platform,
  ...scrolling,
  ...timing,
  ...values,
  toFixedZPX,
  toFixedParseNumber,
  checkNumberPoint,
  formatNumByPoint,
  isEqualNumberString,
  createUUID,
  toRawType,
  deepClone: deepCopy,
  compare: sameRecord,
  qyDataVerification,

  /** Shared by the whole app; a screen that needs its own timer calls `debounce()` itself. */
  qyDebounce: timing.debounce(),
  qyThrottle: timing.throttle(),

  getAppType: currentAppType,
  appTypeIs: (type: AppType): boolean => currentAppType() === type,
  appTypeCheck: async (types: AppType | readonly AppType[]): Promise<void> => {
    if (![types].flat().includes(currentAppType())) throw '程序运行版本不满足条件'
  },
}
