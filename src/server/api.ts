import { isRecord } from '@/core/pure/records'
import { $qyHttp, type ApiAnswer } from './http'
import { apiRegistry } from './registry'
import type { Fields, RequestRecord } from './registry/request'

type Registry = typeof apiRegistry
export type NamesOf<Namespace extends keyof Registry> = `${Namespace}.${keyof Registry[Namespace] & string}`

/** "namespace.method" of every named server operation. */
export type ApiName = { [Namespace in keyof Registry]: NamesOf<Namespace> }[keyof Registry]

/** The argument types of an operation. */
export type Values<Name> = Name extends `${infer Namespace extends keyof Registry}.${infer Method}`
  ? Registry[Namespace][Method & keyof Registry[Namespace]] extends (...values: infer Given) => unknown
    ? Given
    : never
  : never
type Call = { [Name in ApiName]: [name: Name, ...values: Values<Name>, overrides?: Overrides] }[ApiName]

/** Options of a single call, which extend or replace those of the operation. */
export interface Overrides {
  data?: unknown
  query?: Fields | null
  loading?: boolean | null
  autoErrorMsg?: boolean | null
  responseComplete?: boolean | null
  reads?: boolean
  signal?: AbortSignal
}

/** Merges an override into a record; replaces any other value. Changes neither argument. */
export function mergeOverride(base: unknown, override: unknown): unknown {
  if (override == null) return base
  return isRecord(base) ? { ...base, ...override } : override
}

export function sendApiCall<Answer>({ type, read, ...options }: RequestRecord): Promise<Answer> {
  const answer = $qyHttp[type]<ApiAnswer>(options)
  return (read ? answer.then(read) : answer) as Promise<Answer>
}

export function prepareApiCall<Answer>(request: RequestRecord, overrides: Overrides = {}): Promise<Answer> {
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

export function findOperation(name: string) {
  const [namespace = '', method = ''] = name.split('.')
  const registry: Record<string, Record<string, unknown> | undefined> = apiRegistry
  return registry[namespace]?.[method] as ((...values: unknown[]) => RequestRecord) | undefined
}

/**
 * Calls a named server operation: first its arguments, then overrides for this call.
 *
 *   await callApi('stockInBill4cld.saveOrder', billId, { data: bill })
 *   const { shops } = await callApi<{ shops: Shop[] }>('common.getRdcListData', { data: { keyword } })
 *
 * Failures have been shown to the user before the promise rejects, unless `autoErrorMsg` is off.
 */
export function callApi<Answer = never>(...call: [Answer] extends [never] ? [never] : Call): Promise<Answer>
export function callApi<Name extends NamesOf<'reportForm'>>(
  name: Name,
  ...values: [...Values<Name>, overrides?: Overrides]
): Promise<Fields[] | undefined>
export function callApi<Name extends ApiName>(
  name: Name,
  ...values: [...Values<Name>, overrides?: Overrides]
): Promise<ApiAnswer>
export function callApi(name: string, ...values: unknown[]): Promise<unknown> {
  const operation = findOperation(name)
  if (!operation) throw new Error(`There is no server operation "${name}"`)
  return prepareApiCall(operation(...values), values[operation.length] as Overrides | undefined)
}
