export type Fields = Record<string, unknown>

export interface RequestFlags {
  /** Covers the screen with the loading indicator; on unless switched off. */
  loading?: boolean
  /** Shows a failure centrally before the call fails; on unless switched off. */
  autoErrorMsg?: boolean
  /** Answers with the whole envelope, not only its `data`. */
  responseComplete?: boolean
}

export interface RequestRecord extends RequestFlags {
  /** The function of `$qyHttp` that sends the record. */
  type: 'requestPost' | 'requestGet' | 'requestPut' | 'requestDel' | 'requestFilePost'
  url: string
  data: unknown
  query: Fields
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
