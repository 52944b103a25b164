import type { ApiAnswer, RequestFlags } from '../http'

export type Fields = Record<string, unknown>

export interface RequestRecord extends RequestFlags {
  /** The function of `$qyHttp` that sends the record. */
  type: 'requestPost' | 'requestGet' | 'requestPut' | 'requestDel' | 'requestFilePost' | 'requestReport'
  url: string
  data: unknown
  query: Fields
  /** Takes out of the answer what the caller gets, where that isn't the whole. */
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
