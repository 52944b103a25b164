import type { ApiAnswer, RequestFlags } from '../http'

export type Fields = Record<string, unknown>

export interface RequestRecord extends RequestFlags {
  /** The function of `$qyHttp` that sends the request. */
  type: 'requestPost' | 'requestGet' | 'requestPut' | 'requestDel' | 'requestFilePost' | 'requestReport'
  url: string
  data: unknown
  query: Fields
  /** Selects the part of the response that the caller gets; the whole response if undefined. */
  read?: (answer: ApiAnswer) => unknown
}

type RequestParts = Pick<RequestRecord, 'url'> & Partial<Omit<RequestRecord, 'type'>>

const makeRequest = (type: RequestRecord['type'], parts: RequestParts): RequestRecord => ({
  data: {},
  query: {},
  ...parts,
  type,
})

export const makePostRequest = (parts: RequestParts) => makeRequest('requestPost', parts)
export const makeGetRequest = (parts: RequestParts) => makeRequest('requestGet', parts)
export const makePutRequest = (parts: RequestParts) => makeRequest('requestPut', parts)
export const makeDelRequest = (parts: RequestParts) => makeRequest('requestDel', parts)
export const makeFilePostRequest = (parts: RequestParts) => makeRequest('requestFilePost', parts)
