import { $qyJ4Calculation } from '@/bill-common/j4/figures/j4Calculation'
import * as orderActions from '@/bill-common/orderActions'
import type { App } from 'vue'
import { inputAutoFocusMoblie } from '@/core/pure/inputFocus'
import { $qyAuthModule } from '@/core/pure/permissions'
import { reportSumAddUnitFunc } from '@/core/pure/reportSum'
import { $qyStateMiddleware, $qyTypeMiddleware } from '@/core/pure/states'
import { $qyAuth, $qySysAuth } from '@/core/state/auth'
import { $qyCalculation } from '@/core/state/calculation'
import * as listDates from '@/core/state/listDates'
import { getreportFormModule, getReportFormConfig } from '@/core/state/reports'
import { $qyStylusDynamic } from '@/core/state/stylusDynamic'
import { $qyUtils } from '@/core/state/utils'
import { $qyNative } from '@/device/bridge'
import { $qyEventBus } from '@/device/eventBus'
import { $qyGo } from '@/device/go'
import { $qyWeighingDevice } from '@/device/scale'
import { redCode2Item } from '@/device/scannerGun'
import { $qyApi, $qyBaseApi, $qyGetBaseUrl, $qyHttp, forOutside } from '@/server'
import { $qyVerCheck } from '@/server/versionCheck'
import { $qyImagePreview, $qyLoading, $qyNotify, $qyPay, $qyToast } from '@/ui/messages'
import { errorImg, getDefaultImg } from '@/ui/kit/defaultPicture'
import { $qyGetAppSubject } from './editions'
import { filters } from './filters'

export const $qyCommon = {
  ...listDates,
  ...orderActions,
  errorImg,
  getDefaultImg,
  reportSumAddUnitFunc,
  redCode2Item,
  getreportFormModule,
  getReportFormConfig,
  inputAutoFocusMoblie,
}

const services = {
  $qyToast,
  $qyNotify,
  $qyLoading,
  $qyImagePreview,
  $qyPay,
  $qyUtils,
  $qyCommon: forOutside($qyCommon),
  $qyBaseApi,
  $qyGetBaseUrl,
  $qyHttp: forOutside($qyHttp),
  $qyApi,
  $qyEventBus,
  $qyGo,
  $qyAuth,
  $qySysAuth,
  $qyAuthModule,
  $qyGetAppSubject,
  $qyStateMiddleware,
  $qyTypeMiddleware,
  $qyCalculation,
  $qyJ4Calculation,
  $qyVerCheck: forOutside($qyVerCheck),
  $qyWeighingDevice: forOutside($qyWeighingDevice),
  $qyStylusDynamic,
  $qyNative: forOutside($qyNative),
  ...filters,
}

type Services = typeof services

declare module 'vue' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProperties extends Services {}
}

/** Makes the services available in every template, and to tools that inspect the running app. */
export function installServices(app: App): void {
  Object.assign(app.config.globalProperties, services)
}
