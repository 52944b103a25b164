import { isRecord } from '@/core/pure/records'
import { apiCall, type ApiCall } from './apiCall'
import { $qyHttp, type ApiAnswer } from './http'
import { apiRegistry } from './registry'
import type { Fields, RequestRecord } from './registry/request'

type Registry = typeof apiRegistry
type NamesOf<Namespace extends keyof Registry> = `${Namespace}.${keyof Registry[Namespace] & string}`

type Deferred = Exclude<keyof Registry, 'reportForm'>

/** "namespace.method" of every operation that gives a deferred call. */
export type ApiName = { [Namespace in Deferred]: NamesOf<Namespace> }[Deferred]

type Method<Name> = Name extends `${infer Namespace extends keyof Registry}.${infer Method}`
  ? Registry[Namespace][Method & keyof Registry[Namespace]]
  : never
type Values<Name> = Method<Name> extends (...values: infer Given) => unknown ? Given : never
type NameAndValues = { [Name in ApiName]: [name: Name, ...values: Values<Name>] }[ApiName]

/** What a caller adds to an operation, or puts in place of its own. */
export interface Overrides {
  data?: unknown
  query?: Fields | null
  loading?: boolean | null
  autoErrorMsg?: boolean | null
  responseComplete?: boolean | null
  reads?: boolean
  signal?: AbortSignal
}

/**
 * Sends when it is waited on, and again each time. Also takes overrides first. As a step of a chain it
 * takes them from the step before.
 */
export interface UnboundApiCall<Answer> extends ApiCall<Answer> {
  (overrides?: Overrides): ApiCall<Answer>
}

/** Fields are laid over fields; anything else takes the place of the base. Neither is changed. */
export function mergeOverride(base: unknown, override: unknown): unknown {
  if (override == null) return base
  return isRecord(base) ? { ...base, ...override } : override
}

export function sendApiCall<Answer>({ type, ...options }: RequestRecord): Promise<Answer> {
  return $qyHttp[type]<Answer>(options)
}

export function prepareApiCall<Answer>(request: RequestRecord, overrides: Overrides): Promise<Answer> {
  return sendApiCall<Answer>({
    ...request,
    data: mergeOverride(request.data, overrides.data),
    query: mergeOverride(request.query, overrides.query) as Fields,
    loading: overrides.loading ?? request.loading,
    autoErrorMsg: overrides.autoErrorMsg ?? request.autoErrorMsg,
    responseComplete: overrides.responseComplete ?? request.responseComplete,
    reads: overrides.reads ?? request.reads,
    signal: overrides.signal,
  })
}

const defer = <Answer>(request: RequestRecord, overrides: Overrides = {}) =>
  apiCall(() => prepareApiCall<Answer>(request, overrides))

/**
 * A named server operation with its arguments, not sent yet:
 *
 *   await $qyApi('stockInBill4cld.saveOrder', billId)({ data: bill })
 *   const { shops } = await $qyApi<{ shops: Shop[] }>('common.getRdcListData')({ data: { keyword } })
 *
 * The names of "reportForm" give the operation itself, which sends as soon as it is called.
 */
export function $qyApi<Name extends NamesOf<'reportForm'>>(name: Name): Method<Name>
export function $qyApi<Answer = never>(
  ...call: [Answer] extends [never] ? [never] : NameAndValues
): UnboundApiCall<Answer>
export function $qyApi<Name extends ApiName>(name: Name, ...values: Values<Name>): UnboundApiCall<ApiAnswer>
export function $qyApi(name: string, ...values: unknown[]): unknown {
  const [namespace = '', method = ''] = name.split('.')
  const registry: Record<string, Record<string, unknown> | undefined> = apiRegistry
  const operation = registry[namespace]?.[method] as ((...values: unknown[]) => RequestRecord) | undefined

  if (!operation) {
    console.warn('warn:api接口命名有误')
    return false
  }
  if (namespace === 'reportForm') return operation

  const request = operation(...values)
  return Object.assign((overrides?: Overrides) => defer(request, overrides), defer(request))
}
