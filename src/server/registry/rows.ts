/**
 * Describes server operations as rows: verb, path, fixed parameters.
 *
 *   saveOrder: put('/accounts/{shopId}/stockInBill/{billId}/users/{userId}', { m: 'modify' })
 *
 * - `{shopId}` and `{userId}` come from the login record. The caller passes the other placeholders as
 *   arguments, in the order of the path.
 * - `{accountId|shopId}` is an optional argument; the default is the user's own organisation.
 * - Fixed parameters are sent in the query string, whatever the verb. Values such as '{userId}' or
 *   '{resetDate}' are filled in too, or left out if the caller passes nothing.
 * - If there are arguments that the path doesn't name, list all arguments in `args`; "?" marks optional
 *   ones: `{ args: ['billId', 'resetDate?'] }`.
 * - `search` is a POST that only reads, so the user may go back while it is pending.
 * - `data: []` sends the caller's list as a list; otherwise it becomes {"0": …, "1": …}.
 *
 * An operation that fits no row is a function with the same return value:
 *
 *   const itemsByCode = post('/accounts/{accountId}/stockInBill/users/{userId}/scancode')
 *   getItemByBarCode: ({ shopId, query }: ByCode) => ({ ...itemsByCode(shopId), query })
 */
import { store } from '@/core/state/store'
import { $qyBaseApi } from '../address'
import type { RequestFlags } from '../http'
import {
  makeDelRequest,
  makeFilePostRequest,
  makeGetRequest,
  makePostRequest,
  makePutRequest,
  type Fields,
  type RequestRecord,
} from './request'

type Required = string | number
type Optional = string | number | boolean | null

type NamesInPath<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}`
  ? Name extends 'shopId' | 'userId'
    ? NamesInPath<Rest>
    : [Name, ...NamesInPath<Rest>]
  : []

type ValuesOf<Names> = Names extends readonly [infer Name, ...infer Rest]
  ? Name extends `${string}?` | `${string}|${string}`
    ? [value?: Optional, ...ValuesOf<Rest>]
    : [value: Required, ...ValuesOf<Rest>]
  : []

export interface RowOptions<Names extends readonly string[]> extends RequestFlags {
  args?: Names
  /** The fixed body. */
  data?: Fields | []
}

/** Builds the request when called, from the store's state at that time. */
export type Operation<Names extends readonly string[]> = (...values: ValuesOf<Names>) => RequestRecord

const placeholder = /\{(\w+)(?:\|(\w+))?\}/g

const namesInPath = (path: string): string[] =>
  [...path.matchAll(placeholder)].flatMap(([, name = '']) => (/^(shopId|userId)$/.test(name) ? [] : name))

const isGiven = (value: unknown) => value != null && value !== ''

function rowMaker(makeVerb: typeof makeGetRequest, fixed: RequestFlags = {}) {
  return <const Path extends string, const Names extends readonly string[] = NamesInPath<Path>>(
    path: Path,
    parameters: Fields = {},
    { args, data, ...flags }: RowOptions<Names> = {},
  ): Operation<Names> => {
    const names = args?.map((name) => name.replace('?', '')) ?? namesInPath(path)

    const row: Operation<Names> = (...values) => {
      const known: Fields = {
        shopId: store.loginer.loginerShopId,
        userId: store.loginer.loginerId,
        ...Object.fromEntries(names.map((name, index) => [name, values[index]])),
      }
      const segment = (_: string, name: string, standIn: string) =>
        encodeURIComponent(String(standIn && !isGiven(known[name]) ? known[standIn] : known[name]))
      const parameter = (value: unknown) => {
        const name = typeof value === 'string' && /^\{(\w+)\}$/.exec(value)?.[1]
        return name ? known[name] : value
      }
      const filled = Object.fromEntries(
        Object.entries(parameters).map(([name, value]) => [name, parameter(value)]),
      )
      const url = $qyBaseApi.url + path.replace(placeholder, segment)

      // A GET request sends `data` as its query string, and nothing else.
      if (makeVerb === makeGetRequest) return makeVerb({ url, data: filled, ...flags })
      return makeVerb({ url, query: filled, data: data ?? {}, ...fixed, ...flags })
    }
    // `callApi` reads the number of arguments from `length`: the overrides follow them.
    return Object.defineProperty(row, 'length', { value: names.length })
  }
}

export const get = rowMaker(makeGetRequest)
export const post = rowMaker(makePostRequest)
export const search = rowMaker(makePostRequest, { reads: true })
export const put = rowMaker(makePutRequest)
export const del = rowMaker(makeDelRequest)
export const filePost = rowMaker(makeFilePostRequest)
