/**
 * A server operation is a row: verb, path, fixed parameters.
 *
 *   saveOrder: put('/accounts/{shopId}/stockInBill/{billId}/users/{userId}', { m: 'modify' })
 *
 * - `{shopId}` and `{userId}` come from the login record. The other placeholders are the caller's
 *   arguments, in the order of the path.
 * - `{accountId|shopId}`: the argument may be missing, the user's own organisation then stands in.
 * - The fixed parameters travel in the query string, whatever the verb. A value such as '{userId}'
 *   or '{resetDate}' is filled in too, and is left out when the caller gives nothing.
 * - Arguments that the path doesn't name are listed, all of them, in `args`; "?" marks one that may
 *   be missing: `{ args: ['billId', 'resetDate?'] }`.
 * - `search` is a POST that only reads: the user may go back while it is on its way.
 * - `data: []` makes the caller's list travel as a list; otherwise it becomes {"0": …, "1": …}.
 *
 * An operation that fits no row is a function that returns what a row returns:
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

/** Path and parameters are filled in when the row is called, not when the request is sent. */
export type Row<Names extends readonly string[]> = (...values: ValuesOf<Names>) => RequestRecord

const placeholder = /\{(\w+)(?:\|(\w+))?\}/g

const namesInPath = (path: string): string[] =>
  [...path.matchAll(placeholder)].flatMap(([, name = '']) => (/^(shopId|userId)$/.test(name) ? [] : name))

const isGiven = (value: unknown) => value != null && value !== ''

function rowMaker(makeVerb: typeof makeGetRequest, fixed: RequestFlags = {}) {
  return <const Path extends string, const Names extends readonly string[] = NamesInPath<Path>>(
    path: Path,
    parameters: Fields = {},
    { args, data, ...flags }: RowOptions<Names> = {},
  ): Row<Names> => {
    const names = args?.map((name) => name.replace('?', '')) ?? namesInPath(path)

    const row: Row<Names> = (...values) => {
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

      // A GET sends its `data` as query string, and nothing else.
      if (makeVerb === makeGetRequest) return makeVerb({ url, data: filled, ...flags })
      return makeVerb({ url, query: filled, data: data ?? {}, ...fixed, ...flags })
    }
    // An operation tells by its length how many arguments it takes: a call's own overrides come behind them.
    return Object.defineProperty(row, 'length', { value: names.length })
  }
}

export const get = rowMaker(makeGetRequest)
export const post = rowMaker(makePostRequest)
export const search = rowMaker(makePostRequest, { reads: true })
export const put = rowMaker(makePutRequest)
export const del = rowMaker(makeDelRequest)
export const filePost = rowMaker(makeFilePostRequest)
