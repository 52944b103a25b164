import { isRecord } from './records'

/** What the server answers to every request. */
export interface Envelope {
  result: boolean
  data?: unknown
  message?: string
  [field: string]: unknown
}

/** What a failed call fails with. Fields beyond these are passed on as the server sent them. */
export interface ErrorRecord {
  errorCode?: string
  message?: string
  [field: string]: unknown
}

/** Stands for every failure without a usable answer. */
export const transportFailure = (): ErrorRecord => ({ code: 5000, message: '请求失败！' })

/** The request may have done its work: only its answer has not come. */
export const isLost = (failure: unknown): boolean => isRecord(failure) && failure.code === 5000

/** The server's refusal. Whatever else has ended a call, such as a stop, goes on its way. */
export function refusalOf(failure: unknown): ErrorRecord {
  if (failure instanceof Error) throw failure
  return failure as ErrorRecord
}

export type Verdict = { envelope: Envelope } | { failure: ErrorRecord }

/** Error codes are compared as texts; some servers send them as numbers. */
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

  // The server repeats its status in the body; a 500 there is a crash, whatever the answer's own status.
  if (body.status === 500 || !isRecord(body.data)) return { failure: transportFailure() }
  return { failure: errorRecordOf(body.data) }
}
