import { isRecord } from './records'

/** The body of every server response. */
export interface Envelope {
  result: boolean
  data?: unknown
  message?: string
  [field: string]: unknown
}

/** The record that a failed call rejects with; the server's other fields are passed on unchanged. */
export interface ErrorRecord {
  errorCode?: string
  message?: string
  [field: string]: unknown
}

/** The error for every failure without a usable response. */
export const transportFailure = (): ErrorRecord => ({ code: 5000, message: '请求失败！' })

/** Whether the response was lost: the server may have carried out the request all the same. */
export const isLost = (failure: unknown): boolean => isRecord(failure) && failure.code === 5000

/** Returns the server's refusal, and rethrows any other failure, such as a stop. */
export function refusalOf(failure: unknown): ErrorRecord {
  if (failure instanceof Error) throw failure
  return failure as ErrorRecord
}

export type Verdict = { envelope: Envelope } | { failure: ErrorRecord }

/** Converts error codes to text, since some servers send them as numbers. */
const errorRecordOf = (data: Record<string, unknown>): ErrorRecord => ({
  ...data,
  ...(data.errorCode != null && { errorCode: String(data.errorCode) }),
})

export function judgeAnswer(status: number, body: unknown): Verdict {
  if (!isRecord(body)) return { failure: transportFailure() }

  if (status >= 200 && status < 300) {
    if (body.result === true) return { envelope: body as Envelope }
    const record = errorRecordOf(isRecord(body.data) ? body.data : {})
    return { failure: { ...record, message: record.message || (body.message as string | undefined) } }
  }

  // The server repeats its status in the body: 500 there means a crash, even if the HTTP status is 200.
  if (body.status === 500 || !isRecord(body.data)) return { failure: transportFailure() }
  return { failure: errorRecordOf(body.data) }
}
