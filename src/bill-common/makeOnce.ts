import { sameRecord } from '@/core/pure/records'
import { isUnanswered, showAlert, showConfirm, Stopped } from '@/ui/messages'

interface OnceRequest<Sent, Made, Before> {
  /** Runs right before `send`, and may end the action: nothing counts as sent then. Its result is for `find`. */
  look?: () => Promise<Before>
  send: (sent: Sent) => Promise<Made>
  /**
   * Looks for the result of an earlier request by what it has sent, and by what `look` had returned; returns
   * undefined if it hasn't arrived. Asks the user if a colleague may have made what is found.
   */
  find?: (sent: Sent, before: Before) => Promise<Made | undefined>
  /** The question before the request is sent again, if there is no `find`. */
  question?: string
  /** Whether the user has to hear that the earlier request lacks his later changes; by default, if it differs. */
  lacksChanges?: (sent: Sent) => boolean
}

/** Requests without an answer, by key: their content, and what was there before. */
const unanswered = new Map<unknown, { sent: unknown; before: unknown }>()

/** Asks the user whether something that was found is his own. The back key ends the action. */
export async function isOwn(question: string): Promise<boolean> {
  try {
    await showConfirm({ message: question })
    return true
  } catch (declined) {
    if ((declined as Stopped).byBackKey) throw declined
    return false
  }
}

/**
 * Sends a request that makes something new, such as a bill, an issue to a department or a picture. When its
 * answer was lost, the next try first looks whether it had arrived, or else asks. `key` names what is made,
 * also for a page that was closed and opened again meanwhile.
 *
 *   await makeOnce(`quickIssue/${bill.id}`, order, { send: (order) => callApi(…, { data: order }) })
 */
export async function makeOnce<Sent, Made, Before = void>(
  key: unknown,
  sent: Sent,
  {
    look,
    send,
    find,
    question = '上次提交可能已经成功，确定要再次提交吗？',
    lacksChanges = (earlier) => !sameRecord(earlier, sent),
  }: OnceRequest<Sent, Made, Before>,
): Promise<Made> {
  const earlier = unanswered.get(key) as { sent: Sent; before: Before } | undefined
  if (earlier) {
    if (!find) await showConfirm({ message: question })
    const made = find && (await find(earlier.sent, earlier.before))
    unanswered.delete(key)
    if (made !== undefined) {
      if (lacksChanges(earlier.sent)) await showAlert({ message: '上次提交已经成功，之后的修改不包含在内' })
      return made
    }
  }
  const request = { sent, before: look && (await look()) }
  // With `find` the request counts as unanswered from the start: the page may be opened again before the
  // answer.
  if (find) unanswered.set(key, request)
  try {
    const made = await send(sent)
    unanswered.delete(key)
    return made
  } catch (failure) {
    // If the user left before the result was shown, the next try looks for it too.
    if (isUnanswered(failure) || (find && failure instanceof Stopped)) unanswered.set(key, request)
    else unanswered.delete(key)
    throw failure
  }
}
