import { readNumberEntry, readText, write } from './storage'

/**
 * The cloud server's parameters with their defaults. The type of a default decides how
 * the stored text is read.
 */
const defaults = {
  businessDateStart: '',
  businessDateEnd: '',
  disOut_arrivalIntervalTime: 0,
  disOut_setDate4Check: 0,
  disOut_unScanItemFlag: '0',
  saleOut_allowSalePriceZero: 0,
  saleOut_arrivalIntervalTime: 0,
  centerPur_arrivalIntervalTime: 0,
  centerPur_taxPrice: 0,
  centerPur_clearItem: 0,
  stockIn_resetBusDate: 0,
  stockIn_unScanItemFlag: '0',
  centerCheck_defaultCurrentTime: '0',
  centerCheck_unScanItemFlag: '0',
  centerCheck_defaultCurrentDay: '0',
  centerCheck_unCheckDoWay: '0',
  centerCheck_showAllCheckType: '0',
  centerCheck_enableItemPack: '0',
  centerApply_arrivalIntervalTime: 0,
  unifyReturn_resetBusDate: 0,
  peroidRemind: 0,
}

/** Until the next start, a value keeps the type in which the server sent it. */
type ParamValue<T> = T extends number ? number | string : string | number

export type SystemParamsCld = { [Name in keyof typeof defaults]: ParamValue<(typeof defaults)[Name]> } & {
  /** Further parameters that screens add; they are lost on a restart. */
  [name: string]: unknown
}

const storageKey = (name: string) => `system-params-cld-${name}`

export const systemParamsCldNames = Object.keys(defaults)

export function readSystemParamsCld(): SystemParamsCld {
  const entries = Object.entries(defaults).map(([name, fallback]) => [
    name,
    typeof fallback === 'number'
      ? readNumberEntry(storageKey(name), fallback)
      : readText(storageKey(name), fallback),
  ])
  return Object.fromEntries(entries) as SystemParamsCld
}

export function writeSystemParamCld(name: string, value: unknown): void {
  write(storageKey(name), value)
}
