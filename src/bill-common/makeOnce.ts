import { sameRecord } from '@/core/pure/records'
import { isUnanswered, showAlert, showConfirm, Stopped } from '@/ui/messages'

interface OnceRequest<Sent, Made> {
  send: (sent: Sent) => Promise<Made>
  /** Looks for the result of an earlier request by what it has sent; returns undefined if it hasn't arrived. */
  find?: (sent: Sent) => Promise<Made | undefined>
  /** The question before the request is sent again, if there is no `find`. */
  question?: string
  /** The caller stores what was changed since the earlier request, so the user isn't told about it. */
  takesRest?: boolean
}

/** The content of requests without an answer, by key. */
const unanswered = new Map<unknown, unknown>()

/**
 * Sends a request that makes something new, such as a bill, an issue to a department or a picture. When its
 * answer was lost, the next try first looks whether it had arrived, or else asks. `key` names what is made,
 * also for a page that was closed and opened again meanwhile.
 *
 *   await makeOnce(`quickIssue/${bill.id}`, order, { send: (order) => callApi(…, { data: order }) })
 */
export async function makeOnce<Sent, Made>(
  key: unknown,
  sent: Sent,
  { send, find, question = '上次提交可能已经成功，确定要再次提交吗？', takesRest }: OnceRequest<Sent, Made>,
): Promise<Made> {
  if (unanswered.has(key)) {
    const before = unanswered.get(key) as Sent
    if (!find) await showConfirm({ message: question })
    const made = find && (await find(before))
    unanswered.delete(key)
    if (made !== undefined) {
      if (!takesRest && !sameRecord(before, sent))
        await showAlert({ message: '上次提交已经成功，之后的修改不包含在内' })
      return made
    }
  }
  // With `find` the request counts as unanswered from the start: the page may be opened again before the
  // answer.
  if (find) unanswered.set(key, sent)
  try {
    const made = await send(sent)
    unanswered.delete(key)
    return made
  } catch (failure) {
    // If the user left before the result was shown, the next try looks for it too.
    if (isUnanswered(failure) || (find && failure instanceof Stopped)) unanswered.set(key, sent)
    else unanswered.delete(key)
    throw failure
  }
}
