import { createPinia, defineStore } from 'pinia'
import { $qyAuthModule, type BillAuth, type PermissionMap, type ReportFormAuth } from '../pure/permissions'
import { savePassword } from './credentials'
import {
  readBoolean,
  readJson,
  readNumberEntry,
  readText,
  readTextWithin,
  write,
  writeTimestamped,
} from './storage'
import { $qyStylusDynamic } from './stylusDynamic'
import { readSystemParamsCld, systemParamsCldNames, writeSystemParamCld } from './systemParamsCld'

const SILENT_SIGN_IN_DAYS = 30

export type FontSizeType = 'normal' | 'big' | 'large'

export interface Loginer {
  loginerCode: string
  loginerId: string
  /** The sign-in token sent with every request. */
  loginFlag: string
  loginerName: string
  loginerPassword: string
  /** The silent sign-in token of `j4` servers. */
  loginerUuid: string
  /** "0" store, "1" centre, "2" area, "3" enterprise. */
  loginerOrganType: string
  loginerShopId: string
  loginerShopName: string
  loginerUserName: string
  autoAllApprovalHouse: string
}

export interface AppSubject {
  appSubjectPackageName: string
  appSubjectName: string
  appSubjectNetAddress: string
  appSubjectVersion: string
}

export interface TaxRate {
  /** The rate as a fraction. */
  tax: number
  id: number
  name: string
  [field: string]: unknown
}

/** The server's parameter record, kept whole. */
export interface SystemParams {
  customVersion?: string
  [name: string]: unknown
}

export interface RootFields {
  netAddressX: string
  urserNameX: string
  /** The last bill-list request, sent again with a new start to load more. */
  billListPostParams: Record<string, unknown>
  numberLength: number
  sysPointSize: number
  sysMoneyPointSize: number
  maxAmount: number
  taxes: TaxRate[]
  systemParams: SystemParams
  hasNewVersion: boolean
  ignoreVersionUpdate: boolean
  deviceId: string
  firstStartFlag: boolean
}

interface State extends RootFields {
  loginer: Loginer
  appSubject: AppSubject
  auth: { billAuth: BillAuth; billSysAuth: BillAuth; reportFormAuth: ReportFormAuth }
  systemParamsCld: ReturnType<typeof readSystemParamsCld>
  reportForm: { reportFormFrozenColumn: Record<string, boolean> }
  stylusDynamic: { fontSizeType: FontSizeType }
}

/** Everything that outlives a restart is read here, once, when the store is first used. */
function readState(): State {
  return {
    netAddressX: readText('netAddressX'),
    urserNameX: readText('urserNameX'),
    billListPostParams: {},
    numberLength: 8,
    sysPointSize: readNumberEntry('sysPointSize'),
    sysMoneyPointSize: readNumberEntry('sysMoneyPointSize'),
    maxAmount: 99999999,
    taxes: readJson<TaxRate[]>('taxes', []),
    systemParams: readJson<SystemParams>('systemParams', {}),
    hasNewVersion: false,
    ignoreVersionUpdate: false,
    deviceId: readText('deviceId'),
    firstStartFlag: readBoolean('firstStartFlag'),
    loginer: {
      loginerCode: readText('loginerCode'),
      loginerId: readText('loginerId'),
      loginFlag: readText('loginFlag'),
      loginerName: readText('loginerName'),
      // Comes from the secure store when a silent sign-in needs it.
      loginerPassword: '',
      loginerUuid: readTextWithin('loginerUuid', SILENT_SIGN_IN_DAYS),
      loginerOrganType: readText('loginerOrganType'),
      loginerShopId: readText('loginerShopId'),
      loginerShopName: readText('loginerShopName'),
      loginerUserName: readText('loginerUserName'),
      autoAllApprovalHouse: readText('autoAllApprovalHouse'),
    },
    appSubject: {
      appSubjectPackageName: '',
      appSubjectName: '',
      appSubjectNetAddress: '',
      appSubjectVersion: '',
    },
    auth: {
      billAuth: readJson<BillAuth>('billAuth', {}),
      billSysAuth: readJson<BillAuth>('billSysAuth', {}),
      reportFormAuth: readJson<ReportFormAuth>('reportFormAuth', {}),
    },
    systemParamsCld: readSystemParamsCld(),
    reportForm: { reportFormFrozenColumn: readJson<Record<string, boolean>>('reportFormFrozenColumn', {}) },
    stylusDynamic: { fontSizeType: readText('fontSizeType', 'normal') as FontSizeType },
  }
}

/** A payload may carry the mutation's own name, which is never a field to set. */
type Payload<T> = Partial<T> & { type?: string }

function fieldsOf<T extends object>({ type: _type, ...fields }: Payload<T>): Partial<T> {
  return fields as unknown as Partial<T>
}

function writeLoginer(field: string, value: unknown): void {
  if (field === 'loginerPassword') savePassword(String(value))
  else if (field === 'loginerUuid') writeTimestamped(field, value)
  else write(field, value)
}

export const pinia = createPinia()

export const useStore = defineStore('root', {
  state: readState,

  getters: {
    reportPlansGetter: (state) => (reportId: string) => state.auth.reportFormAuth[reportId]?.plan ?? [],
    /** A report's first column is frozen until the user frees it. */
    reportFrozenColGetter: (state) => (reportId: string) =>
      state.reportForm.reportFormFrozenColumn[reportId] ?? true,
  },

  actions: {
    SETSTATE(payload: Payload<RootFields>) {
      Object.assign(this, fieldsOf(payload))
    },

    SET_STATE_LOCAL(payload: Payload<RootFields>) {
      const fields = fieldsOf(payload)
      Object.assign(this, fields)
      for (const [field, value] of Object.entries(fields)) write(field, value)
    },

    /** The same as SET_STATE_LOCAL: the storage keeps objects and lists as JSON by itself. */
    SET_STATE_LOCAL_JSON(payload: Payload<RootFields>) {
      this.SET_STATE_LOCAL(payload)
    },

    SET_LOGINER(payload: Payload<Loginer>) {
      const fields = fieldsOf(payload)
      Object.assign(this.loginer, fields)
      for (const [field, value] of Object.entries(fields)) writeLoginer(field, value)
    },

    CLEAR_LOGINER() {
      const emptied = Object.fromEntries(Object.keys(this.loginer).map((field) => [field, '']))
      this.SET_LOGINER(emptied)
    },

    SET_APP_SUBJECT(payload: Payload<AppSubject>) {
      Object.assign(this.appSubject, fieldsOf(payload))
    },

    SET_AUTH_LOCAL_JSON(payload: Payload<State['auth']>) {
      const fields = fieldsOf(payload)
      Object.assign(this.auth, fields)
      for (const [field, value] of Object.entries(fields)) write(field, value)
    },

    /** Adds a bill's own functions to those that the user holds. */
    EXTEND_AUTH({ billAuth }: { billAuth: PermissionMap }) {
      for (const [bill, codes] of Object.entries($qyAuthModule.qyAuthInit(billAuth))) {
        this.auth.billAuth[bill] = { ...this.auth.billAuth[bill], ...codes }
      }
      write('billAuth', this.auth.billAuth)
    },

    /** Puts a bill's own functions in the place of those that the user holds for its type. */
    RESET_BILL_AUTH(permissions: PermissionMap) {
      Object.assign(this.auth.billAuth, $qyAuthModule.qyAuthInit(permissions))
      write('billAuth', this.auth.billAuth)
    },

    /** Takes the known parameters that the record has a value for. */
    SET_SYSTEM_PARAMS_CLD({ state }: { state: Record<string, unknown> }) {
      const given = systemParamsCldNames.filter((name) => state[name] != null)
      this.ADD_SYSTEM_PARAMS_CLD({ state: Object.fromEntries(given.map((name) => [name, state[name]])) })
    },

    ADD_SYSTEM_PARAMS_CLD({ state }: { state: Record<string, unknown> }) {
      Object.assign(this.systemParamsCld, state)
      for (const [name, value] of Object.entries(state)) writeSystemParamCld(name, value)
    },

    SET_REPORT_FROZEN_COL(payload: Record<string, boolean>) {
      const { type: _type, ...frozen } = payload
      this.reportForm.reportFormFrozenColumn = { ...this.reportForm.reportFormFrozenColumn, ...frozen }
      write('reportFormFrozenColumn', this.reportForm.reportFormFrozenColumn)
    },

    SET_STYLUS_DYNAMIC({ fontSizeType }: { fontSizeType: FontSizeType; type?: string }) {
      this.stylusDynamic.fontSizeType = fontSizeType
      write('fontSizeType', fontSizeType)
      $qyStylusDynamic.setStyle('fontSizeType', fontSizeType)
    },
  },
})

/** The one store of the running app, for screens and for code outside any screen. */
export const store = useStore(pinia)
