import { sameRecord } from '@/core/pure/records'
import { signedIn } from '@/core/router'
import { isUnanswered, showAlert, showConfirm, Stopped } from '@/ui/messages'

interface OnceRequest<Sent, Made, Before> {
  /** Whether an earlier request may have made the same, so that its result matters; by default it always does. */
  isSame?: (sent: Sent) => boolean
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

interface Request<Sent = unknown, Before = unknown> {
  sent: Sent
  before: Before
}

/** Requests without an answer, by user and name. */
const unanswered = new Map<string, Set<Request>>()
const keyOf = (name: string) => `${signedIn()}/${name}`

/** Whether a request of this name by the signed-in user may have arrived without an answer. */
export const isUnsettled = (name: string): boolean => Boolean(unanswered.get(keyOf(name))?.size)

/** Counts these requests as answered, for a `find` that has shown its result but ends the action. */
export const settle = (name: string): void => unanswered.get(keyOf(name))?.clear()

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
  { isSame = () => true, look, send, find, takesRest }: OnceRequest<Sent, Made, Before>,
): Promise<Made> {
  const key = keyOf(name)
  const open = (unanswered.get(key) ?? new Set()) as Set<Request<Sent, Before>>
  unanswered.set(key, open)
  for (const earlier of [...open].filter((request) => isSame(request.sent))) {
    if (!find) await showConfirm({ message: '上次提交可能已经成功，确定要再次提交吗？' })
    const made = await find?.(earlier.sent, earlier.before)
    open.delete(earlier)
    if (made !== undefined) {
      if (!takesRest && !sameRecord(earlier.sent, sent))
        await showAlert({ message: '上次提交已经成功，之后的修改不包含在内' })
      return made
    }
  }
  const request = { sent, before: (look && (await look())) as Before }
  // With `find` the request counts as unanswered from the start: the page may be opened again before the
  // answer.
  if (find) open.add(request)
  try {
    const made = await send(sent, request.before)
    open.delete(request)
    return made
  } catch (failure) {
    // If the user left before the result was shown, the next try looks for it too.
    if (isUnanswered(failure) || (find && failure instanceof Stopped)) open.add(request)
    else open.delete(request)
    throw failure
  }
}
