import { reactive, toRaw } from 'vue'
import { isLost } from '@/core/pure/envelope'
import type { BillType } from '@/core/pure/permissionTables'
import { deepCopy, takeContent } from '@/core/pure/records'
import { onReturn, waitingScreen } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyGo } from '@/device/go'
import { isUnanswered, Stopped } from '@/ui/messages'
import { backgroundSave } from './backgroundSave'
import { markOutdated } from './bill-list/useKeptList'
import type { BillPart, Family, ReadFlags, SentBill } from './family'
import { findMade, knowBills, knownBills } from './findMade'
import { clearLines, giveKeys, isLive, liveLines, removeLine, type BillLine } from './lines'
import { payloadOf, type BillPayload } from './payload'
import { GLANCE, readInTime } from './readInTime'
import { tellMoved } from './tellMoved'
import { BillVersions, type Sent } from './versions/billVersions'
import type { Content } from './versions/compare'

interface BillState<Header, Line> extends Content<Header, Line> {
  /** Empty while the server doesn't have the bill. */
  id: string
  /** A save has succeeded, and what it made of the bill has not been read yet. */
  outdated: boolean
  /** Counts how often the content was read. */
  readings: number
  stage: Stage
}

/**
 * - "awaited": there is no content yet, and nothing can be done with it.
 * - "left": the bill is gone, or the screen goes by itself, and nothing is asked on the way.
 */
type Stage = 'awaited' | 'open' | 'left'

/** What holds for an action when the bill turns out to have moved on. */
export interface Terms {
  /** Whether its button would still be shown. */
  isOffered?: () => boolean
  /**
   * When the user has begun to decide about the bill, which no save does: what others have changed by then must have
   * been on the screen.
   */
  decidedAt?: number
  /** When the action has last looked at the server's bill, or has tried to. */
  lookedAt?: number
}

/** One open bill, for a details screen (`read`) or a create screen (`start`). */
export function useBillEditor<Header extends object, Line extends BillLine, Type extends BillType = BillType>(
  family: Family<Header, Line, Type>,
  id = '',
) {
  type Held = Content<Header, Line>
  const empty = { id, header: {}, lines: [], outdated: false, readings: 0, stage: 'awaited' }
  const bill = reactive<object>(empty) as BillState<Header, Line>
  const content = (): Held => ({ header: toRaw(bill.header), lines: toRaw(bill.lines) })
  const versions = new BillVersions<Header, Line>(family, content)
  const background = backgroundSave()
  /** How many readings were begun: an answer that was overtaken is dropped. */
  let turn = 0
  /** The server's last refusal that the bill was brought up to date for. */
  let followed: unknown

  function contentOf({ details, ...sent }: SentBill<Header, Line>): Held {
    const header = sent as Partial<Record<string, unknown[]>>
    const held = bill.header as typeof header
    for (const list of family.keptLists ?? []) {
      if (!header[list]?.length) header[list] = held[list] ?? []
    }
    const lines = giveKeys(details ?? [])
    for (const line of lines) family.prepareLine?.(line, header as object as Header)
    return { header: header as object as Header, lines }
  }

  /** Popups may be open over the screen: what is chosen there still goes into the header or line that it is for. */
  function show(billId: string, stored: Held, { header, lines } = stored): void {
    versions.take(stored)
    takeContent(bill.header, header)
    const held = new Map(bill.lines.map((line) => [line.uuid, line]))
    const shown = lines.map((line) => {
      const known = held.get(line.uuid)
      if (known) takeContent(known, line)
      return known ?? line
    })
    Object.assign(bill, { id: billId, lines: shown, outdated: false, stage: 'open' })
    bill.readings++
    knowBills([{ id: billId }])
  }

  async function fetch(billId: string, flags?: ReadFlags, ready?: Promise<unknown>): Promise<Held> {
    await background.settled()
    const own = ++turn
    const [sent] = await Promise.all([family.read(billId, flags), ready])
    if (own !== turn) throw new Stopped()
    return contentOf(sent)
  }

  /** The server's bill, for a save that goes on without it where it can't be had in time. */
  async function fetchInTime(loading = true): Promise<Held | undefined> {
    const own = turn
    const sent = await readInTime((flags) => family.read(bill.id, { ...flags, loading }))
    return sent && own === turn && !versions.isUnanswered ? contentOf(sent) : undefined
  }

  const isChanged = () => !bill.outdated && versions.isChanged()
  const payload = (held: Held = bill) => payloadOf(family, held, versions.stored)

  /** Shows the server's bill with what was changed here. */
  const follow = (billId: string, theirs: Held, sent?: Sent<Header, Line>) =>
    show(billId, theirs, versions.join(theirs, sent))

  /** Goes back one screen, and asks nothing on the way. */
  function leave(): void {
    bill.stage = 'left'
    $qyGo('BACK')
  }

  /** Reads what has become of the bill; one that was deleted meanwhile is left. */
  async function fetchAgain(): Promise<Held> {
    try {
      return await fetch(bill.id)
    } catch (failure) {
      const isGone = versions.sent?.isRemoval && !isLost(failure) && !(failure instanceof Stopped)
      if (!isGone) throw failure
      leave()
      throw new Stopped()
    }
  }

  /** A new bill that turns out to have been made is a stored one from then on. */
  async function findOwn({ content, making }: Sent<Header, Line>): Promise<boolean> {
    const found = making && (await findMade(family, making))
    versions.sent = found ? { content, answer: 'stored', isOther: true } : undefined
    bill.id = found ?? ''
    return Boolean(found)
  }

  /** Ends an action where the user has to hear of others first, or where its button is gone. */
  async function endIfMoved({ isOffered = () => true }: Terms): Promise<void> {
    const moved = versions.tell()
    if (!moved && isOffered()) return
    await tellMoved(moved)
    throw new Stopped()
  }

  /**
   * Nothing is sent before the effect of earlier requests is known: the user sees the server's bill, and on top of it
   * what was changed here.
   */
  async function catchUp(terms: Terms = {}): Promise<void> {
    await background.settled()
    if (!versions.isUnanswered) return
    if (!bill.id && !(await findOwn(versions.sent as Sent<Header, Line>))) return
    const theirs = await fetchAgain()
    if (versions.sent?.answer !== 'stored' && terms.decidedAt) versions.noteUnseen(theirs)
    follow(bill.id, theirs)
    terms.lookedAt = Date.now()
    await endIfMoved(terms)
  }

  /** Shows what others have changed, if anything. */
  function followOthers(theirs: Held): void {
    if (versions.sent || versions.isMoved(theirs)) follow(bill.id, theirs)
  }

  /**
   * Nor is anything sent over what others may have stored meanwhile. Somebody who decides about the bill has to see that
   * first, which a save needn't: it goes on alone where the bill can't be read in time.
   */
  async function lookAgain(terms: Terms = {}): Promise<void> {
    await catchUp(terms)
    const { decidedAt = 0, lookedAt = 0 } = terms
    if (!bill.id || lookedAt >= Math.max(decidedAt, Date.now() - GLANCE)) return
    const theirs = await (decidedAt ? fetch(bill.id, { reads: false }) : fetchInTime())
    terms.lookedAt = Date.now()
    if (theirs && decidedAt) versions.noteUnseen(theirs)
    if (theirs) followOthers(theirs)
    await endIfMoved(terms)
  }

  /** A request counts as lost until its answer has come. */
  async function request<Answer>(
    send: () => Promise<Answer>,
    about: Pick<Sent<Header, Line>, 'isRemoval' | 'making'> = {},
  ): Promise<Answer> {
    const sent: Sent<Header, Line> = { content: deepCopy(content()), ...about }
    versions.sent = sent
    try {
      const answer = await send()
      sent.answer = 'stored'
      return answer
    } catch (failure) {
      if (!isUnanswered(failure)) sent.answer = 'refused'
      throw failure
    }
  }

  // What had made it count as left has ended with the sign-in.
  onReturn(() => {
    if (bill.stage === 'left') bill.stage = 'open'
  })

  return Object.assign(bill, {
    family,

    /** Whether the server wants the bill approved; undefined until it has said so. */
    needsApproval: false as boolean | undefined,

    /**
     * Reads the bill, or another one in its place: id and content change together. Nothing of it is taken over before
     * the user may see it: `ready`.
     */
    async read(billId = bill.id, ready?: Promise<unknown>): Promise<void> {
      const stored = await fetch(billId, undefined, ready)
      // Lines that stay are the same ones: drawn anew, they would blink.
      if (billId === bill.id) versions.recognise(stored)
      show(billId, stored)
    },

    /** Begins a new bill, which may have lines already. */
    start(header: Header, lines: Line[] = []): void {
      show('', { header, lines: giveKeys(lines) })
    },

    isEditable: (part: BillPart = 'lines') => !bill.outdated && family.isEditable(bill.header, part),
    hasLines: () => bill.lines.some(isLive),
    isChanged,

    /** Takes over fields that the server has stored already, such as attachments; they are no change. */
    takeStored(fields: Partial<Header>): void {
      Object.assign(bill.header, fields)
      versions.takeFields(fields)
    },

    /** Shows in a line what the server has found for it, such as its stock; that is no change either. */
    showFound(line: Line, fields: Partial<Line>): void {
      Object.assign(line, fields)
      versions.takeFound(line, fields)
    },

    payload: () => payload(),

    catchUp,
    lookAgain,

    /**
     * What the server has refused may be due to what others have changed: the user sees that, and learns what can't be
     * stored any more, so that the next try works. A bill that is gone says so once.
     */
    async followRefusal(failure: unknown): Promise<void> {
      const isRefusal = !(failure instanceof Error || isLost(failure) || failure === followed)
      if (!isRefusal || !bill.id || versions.isUnanswered || bill.stage !== 'open') return
      followed = failure
      const theirs = await fetchInTime()
      if (theirs) followOthers(theirs)
      const moved = versions.tell()
      if (moved) await tellMoved(moved)
    },

    /** Brings the bill up to date as after a lost answer: what the user has typed stays. */
    async refresh(terms?: Terms): Promise<void> {
      if (!versions.isUnanswered) versions.sent = { content: versions.sent?.content ?? versions.stored }
      await catchUp(terms)
    },

    /**
     * Has the server make a bill of the content and `more`, and gives its answer. Whether that has arrived is known
     * before another one is made.
     */
    async make<Answer>(send: (content: object) => Promise<Answer>, more: object = {}): Promise<Answer> {
      const { detailAdd, detailMdf: _none, detailDel: _neither, ...header } = payload()
      const accountDTO = { id: store.loginer.loginerId }
      const body = { ...header, detailAdd: detailAdd ?? [], accountDTO, ...more }
      // A bill that is sent without lines gets them from the server.
      const lineCount = liveLines(bill.lines).length || undefined
      markOutdated(family.list)
      return request(() => send(body), { making: { content: body, lineCount, known: knownBills() } })
    },

    /** Sends the bill's content. What the server made of it is read before anything else is sent. */
    async send<Answer>(
      send: (content: BillPayload<Header, Line>) => Promise<Answer>,
      terms?: Terms,
    ): Promise<Answer> {
      await lookAgain(terms)
      const answer = await request(() => send(payload()))
      bill.outdated = true
      return answer
    },

    /**
     * Stores the header and the edited lines while the user types on. Only what was sent counts as saved; new and
     * removed lines wait for the next save. The request shows neither indicator nor failure by itself. What others
     * have stored since goes along unseen: nothing moves under the user's fingers.
     */
    storeBehind(send: (content: BillPayload<Header, Line>) => Promise<unknown>): void {
      if (waitingScreen.value || background.isRunning() || versions.isUnanswered || !isChanged()) return
      async function store(): Promise<void> {
        const { content: held, isStored } = versions.forBackground(await fetchInTime(false))
        await send({ ...payload(held), detailAdd: null, detailDel: null })
        isStored()
      }
      background.start(store())
    },

    /**
     * Stores lines that a popup still holds, such as picked goods. `join` puts them beside the bill's, which has
     * them when it is read again: after a refusal they are the popup's as before.
     */
    async storeJoined(
      join: (lines: Line[]) => Line[],
      send: (content: BillPayload<Header, Line>) => Promise<unknown>,
    ): Promise<void> {
      await lookAgain()
      await request(() => send(payload({ header: bill.header, lines: join(bill.lines) })))
      bill.outdated = true
    },

    /**
     * Goes on with the bill that the server has made of content that it has just stored, while the user works on.
     */
    async goOn(billId = bill.id): Promise<void> {
      versions.sent = { content: deepCopy(content()), answer: 'stored', isOther: billId !== bill.id }
      Object.assign(bill, { id: billId, outdated: false, stage: 'open' })
      await catchUp()
    },

    /** Shows the copy that the server has made of `sent`, with what was changed here since. */
    async takeCopy(billId: string, sent: Held): Promise<void> {
      // What was changed is in the copy: whoever goes back meanwhile has nothing to save here.
      bill.stage = 'left'
      try {
        follow(billId, await fetch(billId), { content: sent, answer: 'stored', isOther: true })
      } finally {
        bill.stage = 'open'
      }
    },

    /**
     * Shows what the server has made of the bill beside its content, such as goods that were issued. The user may be
     * reading of that success.
     */
    async refreshBehind(): Promise<void> {
      const theirs = await fetchInTime(false)
      if (theirs) followOthers(theirs)
    },

    content: () => deepCopy(content()),

    /** Has the bill deleted. From then on it counts as left: nothing is asked on the way to the list. */
    async remove<Answer>(
      send: (content: BillPayload<Header, Line>) => Promise<Answer>,
      terms?: Terms,
    ): Promise<Answer> {
      await lookAgain(terms)
      const answer = await request(() => send(payload()), { isRemoval: true })
      bill.stage = 'left'
      return answer
    },

    leave,

    clearLines(): void {
      bill.lines = clearLines(bill.lines)
    },

    removeLine(line: Line): void {
      removeLine(bill.lines, line)
    },
  })
}

/** With the type of bills in the user's rights the compiler knows which functions the buttons may ask for. */
export type BillEditor<
  Header extends object,
  Line extends BillLine,
  Type extends BillType = BillType,
> = ReturnType<typeof useBillEditor<Header, Line, Type>>
/** Any family's bill, for what works on all of them. */
export type AnyBill = BillEditor<object, BillLine>
