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

/** An answer whose fields the caller hasn't described. */
export type ApiAnswer = Record<string, unknown>

export interface RequestFlags {
  /** Covers the screen with the loading indicator; on unless switched off. */
  loading?: boolean
  /** Shows a failure centrally before the call fails; on unless switched off. */
  autoErrorMsg?: boolean
  /** Answers with the whole envelope, not only its `data`. */
  responseComplete?: boolean
  /**
   * Changes nothing on the server, so that the user may go back meanwhile. So is every GET, unless it says that
   * something is sent right behind it.
   */
  reads?: boolean
  /** Aborting stops the call, and ends its loading indicator. */
  signal?: AbortSignal
}

export interface RequestOptions extends RequestFlags {
  url: string
  /** The body; the query parameters of a GET. */
  data?: unknown
  /** The query parameters, except of a GET. */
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
  paramsSerializer: { serialize: queryString },
  // Refusals come with any status: one hook judges them all.
  validateStatus: () => true,
}

const jsonClient = axios.create({
  ...clientSettings,
  timeout: REQUEST_TIMEOUT,
  headers: { 'Content-Type': 'application/json' },
})
const multipartClient = axios.create(clientSettings)

/** Browsers follow "." and ".." in a path, encoded ones too: only what is encoded twice stays in its place. */
const keepDots = (path = '') =>
  path
    .split('/')
    .map((part) => (part === '.' || part === '..' ? part.replace(/\./g, '%252E') : part))
    .join('/')

/** Worked out for every request, so a sign-in on another server takes effect with the next one. */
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

/** The parameters with the sign-in token of this moment; before sign-in there is none. */
function withToken(parameters: object = {}): object {
  const { loginFlag } = store.loginer
  return loginFlag ? { ...parameters, loginFlag } : parameters
}

/** Requests that only read, and cover the screen meanwhile. */
const reading = new Set<AbortController>()

/** The user has gone on to another screen, and doesn't wait there for what this one was to show. */
export function endReading(): void {
  for (const request of reading) request.abort()
  reading.clear()
}

/**
 * Sends a body, which may be a long bill or pictures on a slow network. It takes as long as it moves, and fails once
 * nothing has moved for the request's time.
 */
async function sendBody(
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
    .request<Envelope>({ ...config, timeout: 0, signal: transfer.signal, onUploadProgress: wait })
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
  /** Nobody waits any more: the sign-in is over, or the user has left the page. */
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
    // The indicator goes before a message comes, or it would cover the message.
    const sent = { ...config, signal: request.signal }
    const answer = config.data ? sendBody(client, sent) : client.request<Envelope>(sent)
    const { data } = await answer.finally(end)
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
  // An empty list may come as null.
  return (isRecord(data) ? withoutNulls(data) : data || {}) as Answer
}

const withBody =
  (method: string, timeout = REQUEST_TIMEOUT) =>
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
 * Requests with a path of the caller's own. Each gives an ordinary promise: it fails with the error
 * record, or with `Stopped` when the user declined or must sign in again.
 */
export const $qyHttp = {
  requestPost: withBody('POST'),
  requestPut: withBody('PUT'),
  requestDel: withBody('DELETE'),
  requestReport: <Answer = ApiAnswer>(options: RequestOptions): Promise<Answer> =>
    requestReport({ ...options, reads: true }),

  requestGet: <Answer = ApiAnswer>(options: Omit<RequestOptions, 'query'>): Promise<Answer> =>
    sendJson({ method: 'GET', params: withToken(options.data as object | undefined) }, options),

  /** Sends `data` as form fields and answers with the whole envelope. */
  requestFilePost: <Answer = Envelope>({ url, data, query, ...flags }: RequestOptions): Promise<Answer> =>
    send(
      multipartClient,
      { method: 'POST', url, params: withToken(query), data: formOf(data as FormFields | undefined) },
      flags,
    ) as Promise<Answer>,

  /** Uploads a local file through the shell. Shows nothing: the caller reports the failure. */
  fileTransfer: ({ url, fileFullPath, params = {} }: FileTransferOptions): Promise<unknown> =>
    $qyNative.fileTransfer({
      fileFullPath,
      postUrl: `${getServerOrigin()}${url}?loginFlag=${store.loginer.loginFlag}`,
      params,
    }),
}
