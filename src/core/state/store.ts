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
  /** The token that every request carries. */
  loginFlag: string
  loginerName: string
  loginerPassword: string
  /** The token for the silent sign-in on `j4` servers. */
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
  /** A fraction: 0.13 is 13 %. */
  tax: number
  id: number
  name: string
  [field: string]: unknown
}

/** The server's parameters, all of them. */
export interface SystemParams {
  customVersion?: string
  [name: string]: unknown
}

export interface RootFields {
  netAddressX: string
  urserNameX: string
  /** The last request for a bill list; loading more repeats it with a new start. */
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

/** Reads all persisted fields, once, when the store is first used. */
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
      // The silent sign-in reads it from the secure store when needed.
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

/** Payloads may carry the mutation's own name as `type`; it is not a field to set. */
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
    /** A report's first column is frozen until the user unfreezes it. */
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

    /** Same as SET_STATE_LOCAL, which already stores objects and lists as JSON. */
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

    /** Adds a bill's own functions to the user's permissions. */
    EXTEND_AUTH({ billAuth }: { billAuth: PermissionMap }) {
      for (const [bill, codes] of Object.entries($qyAuthModule.qyAuthInit(billAuth))) {
        this.auth.billAuth[bill] = { ...this.auth.billAuth[bill], ...codes }
      }
      write('billAuth', this.auth.billAuth)
    },

    /** Replaces the user's permissions for a bill type with the bill's own functions. */
    RESET_BILL_AUTH(permissions: PermissionMap) {
      Object.assign(this.auth.billAuth, $qyAuthModule.qyAuthInit(permissions))
      write('billAuth', this.auth.billAuth)
    },

    /** Takes the known parameters that have a value in the record. */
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

/** The app's only store, also for code outside components. */
export const store = useStore(pinia)
