import { sameRecord } from '@/core/pure/records'
import { isUnanswered, showAlert, showConfirm, Stopped } from '@/ui/messages'

interface OnceRequest<Sent, Made> {
  send: (sent: Sent) => Promise<Made>
  /** Looks for what the request has made, by what it had sent; gives nothing when it had not arrived. */
  find?: (sent: Sent) => Promise<Made | undefined>
  /** Asked before it is sent again, where nothing tells whether it had arrived. */
  question?: string
  /** The caller sees to what has changed since the request that had arrived. */
  takesRest?: boolean
}

/** What was sent with requests whose answer was lost on its way. */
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
  // What can be looked for counts as lost until its answer has come: the page may be opened again before that.
  if (find) unanswered.set(key, sent)
  try {
    const made = await send(sent)
    unanswered.delete(key)
    return made
  } catch (failure) {
    // A look costs nothing, also where the user has only left before he saw what was made.
    if (isUnanswered(failure) || (find && failure instanceof Stopped)) unanswered.set(key, sent)
    else unanswered.delete(key)
    throw failure
  }
}
