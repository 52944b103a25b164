import axios, { type AxiosRequestConfig, type AxiosResponse, type InternalAxiosRequestConfig } from 'axios'
import { judgeAnswer, transportFailure, type Envelope, type ErrorRecord } from '@/core/pure/envelope'
import { queryString } from '@/core/pure/queryString'
import { closeGaps, isRecord, withoutNulls } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { $qyNative } from '@/device/bridge'
import { getServerOrigin } from './address'
import { SignedOut, Stopped } from '@/ui/messages'
import { handleApiError } from './errors'
import { raiseLoading } from './loadingCounter'

/** The response's `data`, for callers that don't declare its fields. */
export type ApiAnswer = Record<string, unknown>

export interface RequestFlags {
  /** Covers the screen with the loading indicator; on by default. */
  loading?: boolean
  /** Shows a failure to the user before the call rejects; on by default. */
  autoErrorMsg?: boolean
  /** Returns the whole envelope, not only its `data`. */
  responseComplete?: boolean
  /**
   * The request changes nothing on the server, so the user may go back while it is pending. On by default for
   * GET requests; turn it off if a changing request follows directly.
   */
  reads?: boolean
  /** Aborting stops the call and removes its loading indicator. */
  signal?: AbortSignal
}

export interface RequestOptions extends RequestFlags {
  url: string
  /** The body, or the query parameters of a GET request. */
  data?: unknown
  /** The query parameters; unused in GET requests. */
  query?: Record<string, unknown>
}

type FormFields = Record<string, string | Blob> | { name: string; value: string | Blob }[]

export interface FileTransferOptions {
  url: string
  /** The local file's address. */
  fileFullPath: string
  params?: Record<string, unknown>
}

const REQUEST_TIMEOUT = 60_000
const REPORT_TIMEOUT = 30 * 60_000

const clientSettings: AxiosRequestConfig = {
  withCredentials: true,
  // The servers set no XSRF token. Axios would look for one in the cookies, which delays each request by a frame.
  withXSRFToken: false,
  paramsSerializer: { serialize: queryString },
  // Failures can have any HTTP status, so `unwrapEnvelope` judges every response.
  validateStatus: () => true,
}

const jsonClient = axios.create({
  ...clientSettings,
  headers: { 'Content-Type': 'application/json' },
})
const multipartClient = axios.create(clientSettings)

/** Browsers resolve "." and ".." in paths, even when encoded once, so dots are encoded twice. */
const keepDots = (path = '') =>
  path
    .split('/')
    .map((part) => (part === '.' || part === '..' ? part.replace(/\./g, '%252E') : part))
    .join('/')

/** Computed for each request, so that signing in on another server takes effect at once. */
function prefixServerUrl(config: InternalAxiosRequestConfig): InternalAxiosRequestConfig {
  config.url = getServerOrigin() + keepDots(config.url)
  return config
}

function unwrapEnvelope(response: AxiosResponse): AxiosResponse<Envelope> | Promise<never> {
  closeGaps(response.data)
  const verdict = judgeAnswer(response.status, response.data)
  return 'failure' in verdict ? Promise.reject(verdict.failure) : response
}

for (const client of [jsonClient, multipartClient]) {
  client.interceptors.request.use(prefixServerUrl)
  client.interceptors.response.use(unwrapEnvelope, () => Promise.reject(transportFailure()))
}

/** Adds the current sign-in token; before the sign-in there is none. */
function withToken(parameters: object = {}): object {
  const { loginFlag } = store.loginer
  return loginFlag ? { ...parameters, loginFlag } : parameters
}

/** Pending requests that only read and cover the screen. */
const reading = new Set<AbortController>()

/** Aborts pending reads, because the user has moved on to another screen. */
export function endReading(): void {
  for (const request of reading) request.abort()
  reading.clear()
}

/**
 * Sends a request, and waits for its answer. Both can be long bills on a slow network, so the time-out starts anew with
 * each progress: only a stalled transfer fails.
 */
async function transmit(
  client: typeof jsonClient,
  { timeout = REQUEST_TIMEOUT, signal, ...config }: AxiosRequestConfig & { signal: AbortSignal },
): Promise<AxiosResponse<Envelope>> {
  const transfer = new AbortController()
  signal.addEventListener('abort', () => transfer.abort())
  let timer: ReturnType<typeof setTimeout> | undefined
  const wait = () => {
    clearTimeout(timer)
    timer = setTimeout(() => transfer.abort(), timeout)
  }
  wait()
  return client
    .request<Envelope>({
      ...config,
      signal: transfer.signal,
      // Browsers ask the server for its consent before an upload that is listened to, so only bodies get a listener.
      onUploadProgress: config.data ? wait : undefined,
      onDownloadProgress: wait,
    })
    .finally(() => clearTimeout(timer))
}

async function send(
  client: typeof jsonClient,
  config: AxiosRequestConfig,
  { loading = true, autoErrorMsg = true, reads = config.method === 'GET', signal }: RequestFlags,
): Promise<Envelope> {
  const { loginFlag } = store.loginer
  const request = new AbortController()
  signal?.addEventListener('abort', () => request.abort())
  if (loading && reads) reading.add(request)
  /** Returns the reason to drop the response: the sign-in has changed, or the request was aborted. */
  const stop = () =>
    store.loginer.loginFlag !== loginFlag
      ? new SignedOut()
      : request.signal.aborted
        ? new Stopped()
        : undefined
  const endLoading = loading ? raiseLoading(reads) : undefined
  const end = () => {
    reading.delete(request)
    endLoading?.()
  }
  try {
    // The indicator ends before an error message shows, or it would cover the message.
    const { data } = await transmit(client, { ...config, signal: request.signal }).finally(end)
    const stopped = stop()
    if (stopped) throw stopped
    return data
  } catch (failure) {
    const stopped = stop()
    if (stopped) throw stopped
    if (autoErrorMsg) await handleApiError(failure as ErrorRecord)
    throw failure
  }
}

async function sendJson<Answer>(config: AxiosRequestConfig, options: RequestOptions): Promise<Answer> {
  const envelope = await send(jsonClient, { ...config, url: options.url }, options)
  if (options.responseComplete) return envelope as Answer
  const { data } = envelope
  // The server may send null for an empty list.
  return (isRecord(data) ? withoutNulls(data) : data || {}) as Answer
}

const withBody =
  (method: string, timeout?: number) =>
  <Answer = ApiAnswer>(options: RequestOptions): Promise<Answer> =>
    sendJson({ method, timeout, params: withToken(options.query), data: options.data }, options)

const requestReport = withBody('POST', REPORT_TIMEOUT)

function formOf(fields: FormFields = {}): FormData {
  const form = new FormData()
  const entries = Array.isArray(fields)
    ? fields.map(({ name, value }) => [name, value] as const)
    : Object.entries(fields)
  for (const [name, value] of entries) form.append(name, value)
  return form
}

/**
 * Requests with custom paths. Their promises reject with the error record, or with `Stopped` if the user
 * declined or must sign in again.
 */
export const $qyHttp = {
  requestPost: withBody('POST'),
  requestPut: withBody('PUT'),
  requestDel: withBody('DELETE'),
  requestReport: <Answer = ApiAnswer>(options: RequestOptions): Promise<Answer> =>
    requestReport({ ...options, reads: true }),

  requestGet: <Answer = ApiAnswer>(options: Omit<RequestOptions, 'query'>): Promise<Answer> =>
    sendJson({ method: 'GET', params: withToken(options.data as object | undefined) }, options),

  /** Sends `data` as form fields and returns the whole envelope. */
  requestFilePost: <Answer = Envelope>({ url, data, query, ...flags }: RequestOptions): Promise<Answer> =>
    send(
      multipartClient,
      { method: 'POST', url, params: withToken(query), data: formOf(data as FormFields | undefined) },
      flags,
    ) as Promise<Answer>,

  /** Uploads a local file through the shell. Shows no error message; the caller does. */
  fileTransfer: ({ url, fileFullPath, params = {} }: FileTransferOptions): Promise<unknown> =>
    $qyNative.fileTransfer({
      fileFullPath,
      postUrl: `${getServerOrigin()}${url}?loginFlag=${store.loginer.loginFlag}`,
      params,
    }),
}
