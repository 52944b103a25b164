import { sameRecord } from '@/core/pure/records'
import { signedIn } from '@/core/router'
import { isUnanswered, showAlert, showConfirm, Stopped } from '@/ui/messages'

interface OnceRequest<Sent, Made, Before> {
  /**
   * Runs right before `send`, and may end the action: nothing counts as sent then. Returns what `find` needs to know
   * about the time before the request.
   */
  look?: () => Promise<Before>
  send: (sent: Sent, before: Before) => Promise<Made>
  /**
   * Looks for the result of an earlier request by what it has sent; returns undefined if something is still to be
   * sent. If a colleague may have made what is found, it asks the user.
   */
  find?: (sent: Sent, before: Before) => Promise<Made | undefined>
  /** The caller stores what was changed since the earlier request, so the user isn't told about it. */
  takesRest?: boolean
}

/** Requests without an answer, by user and name. */
const unanswered = new Map<string, { sent: unknown; before: unknown }>()
const keyOf = (name: string) => `${signedIn()}/${name}`

/** Whether the signed-in user's request of this name may have arrived without an answer. */
export const isUnsettled = (name: string): boolean => unanswered.has(keyOf(name))

/** Counts this request as answered, for a `find` that has shown its result but ends the action. */
export const settle = (name: string): void => void unanswered.delete(keyOf(name))

/** Asks the user whether something was made by his own request. The back key ends the action. */
export async function askIfOwn(question: string): Promise<boolean> {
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
 * answer was lost, the same user's next try first looks whether it had arrived, or else asks. `name` says what
 * is made, also for a page that was closed and opened again meanwhile.
 *
 *   await makeOnce(`quickIssue/${bill.id}`, order, { send: (order) => callApi(…, { data: order }) })
 */
export async function makeOnce<Sent, Made, Before = void>(
  name: string,
  sent: Sent,
  { look, send, find, takesRest }: OnceRequest<Sent, Made, Before>,
): Promise<Made> {
  const key = keyOf(name)
  const earlier = unanswered.get(key) as { sent: Sent; before: Before } | undefined
  if (earlier) {
    if (!find) await showConfirm({ message: '上次提交可能已经成功，确定要再次提交吗？' })
    const made = await find?.(earlier.sent, earlier.before)
    unanswered.delete(key)
    if (made !== undefined) {
      if (!takesRest && !sameRecord(earlier.sent, sent))
        await showAlert({ message: '上次提交已经成功，之后的修改不包含在内' })
      return made
    }
  }
  const before = (look && (await look())) as Before
  // With `find` the request counts as unanswered from the start: the page may be opened again before the
  // answer.
  if (find) unanswered.set(key, { sent, before })
  try {
    const made = await send(sent, before)
    unanswered.delete(key)
    return made
  } catch (failure) {
    // If the user left before the result was shown, the next try looks for it too.
    if (isUnanswered(failure) || (find && failure instanceof Stopped)) unanswered.set(key, { sent, before })
    else unanswered.delete(key)
    throw failure
  }
}
