import { reactive, toRaw } from 'vue'
import { isLost } from '@/core/pure/envelope'
import type { BillType } from '@/core/pure/permissionTables'
import { deepCopy, takeContent } from '@/core/pure/records'
import { currentScreen, onReturn, waitingScreen } from '@/core/router'
import { isSending } from '@/core/state/sending'
import { store } from '@/core/state/store'
import { $qyGo } from '@/device/go'
import { fallBackTo, isUnanswered, Stopped } from '@/ui/messages'
import { openPopups } from '@/ui/popups/popups'
import { backgroundSave } from './backgroundSave'
import { markOutdated } from './bill-list/useKeptList'
import type { BillPart, Family, ReadFlags, SentBill } from './family'
import { findMade, knowBills, knownBills } from './findMade'
import { GLANCE } from './glance'
import { clearLines, giveKeys, isLive, type BillLine } from './lines'
import { payloadOf, type BillPayload } from './payload'
import { tellMoved } from './tellMoved'
import { BillVersions, type Sent } from './versions/billVersions'
import type { Content } from './versions/compare'

/** How long the reading after a refusal may take, in milliseconds. */
const PATIENCE = 5_000

interface BillState<Header, Line> extends Content<Header, Line> {
  /** Empty while the server doesn't have the bill. */
  id: string
  /** The server has stored something, and its bill hasn't been read since. */
  outdated: boolean
  /** The number of actions under way. Nobody can type meanwhile: their loading indicators cover the screen. */
  acting: number
  /** How often the content was read. */
  readings: number
  stage: Stage
}

/**
 * - "awaited": the content hasn't arrived yet, so nothing can be done with the bill.
 * - "left": the bill is deleted, or the screen closes by itself. Leaving it asks no question.
 */
type Stage = 'awaited' | 'open' | 'left'

/** The user's action that a request belongs to. */
export interface ActionState {
  /** Whether the action's button is still shown. */
  isOffered?: () => boolean
  /**
   * When the user began to decide about the bill, as by an audit or a deletion; undefined for a save. The screen must
   * have shown all that others had changed by then.
   */
  decidedAt?: number
  /** When the server's bill was last read for this action. */
  lookedAt?: number
  /** The screen reads the bill by itself, as after a new sign-in. No action of the user ends because of that. */
  isBehind?: boolean
}

/**
 * Returns an open bill, for a details screen (`read`) or a create screen (`start`). These functions read the server's
 * bill:
 *
 * - `read` shows it as it is: on opening, and after a save.
 * - `refresh` reads it again on a screen that is open for long, as after a new sign-in. It ends when an action begins.
 * - `catchUp` begins each action. It reads only if an earlier request may have stored something unseen.
 * - `lookAgain` comes before each request, and reads unless the action has just done so.
 * - `followRefusal`, `refreshBehind` and `storeBehind` read while no action needs the bill. The next one makes their
 *   answers void, so it never waits for them.
 *
 * All but `read` keep the user's changes on top (`BillVersions`). If `catchUp` or `lookAgain` can't read the bill, or the
 * user has to hear of others first, the action ends there, and nothing is sent.
 */
export function useBillEditor<Header extends object, Line extends BillLine, Type extends BillType = BillType>(
  family: Family<Header, Line, Type>,
  id = '',
) {
  type BillContent = Content<Header, Line>
  const empty = { id, header: {}, lines: [], outdated: false, acting: 0, readings: 0, stage: 'awaited' }
  const bill = reactive<object>(empty) as BillState<Header, Line>
  const content = (): BillContent => ({ header: toRaw(bill.header), lines: toRaw(bill.lines) })
  const versions = new BillVersions<Header, Line>(family, content)
  const background = backgroundSave()
  /** Counts the readings and requests of actions: what was read before the latest one is dropped. */
  let latest = 0
  /** The number of these that are still without an answer. */
  let pending = 0
  /** The server's last refusal after which the bill was brought up to date. */
  let lastRefusal: unknown

  const isChanged = () => !bill.outdated && versions.isChanged()
  const payload = (sent: BillContent = bill) => payloadOf(family, sent, versions.stored)

  function contentOf({ details, ...sent }: SentBill<Header, Line>): BillContent {
    const header = sent as Partial<Record<string, unknown[]>>
    const shown = bill.header as typeof header
    for (const list of family.keptLists ?? []) {
      if (!header[list]?.length) header[list] = shown[list] ?? []
    }
    const lines = giveKeys(details ?? [])
    for (const line of lines) family.prepareLine?.(line, header as object as Header)
    return { header: header as object as Header, lines }
  }

  /** Reads the server's bill. Stops if the answer comes after a later reading or request, or on another screen. */
  async function receive(billId: string, flags?: ReadFlags, ready?: Promise<unknown>): Promise<BillContent> {
    const [own, screen] = [latest, currentScreen()]
    const [sent] = await Promise.all([family.read(billId, flags), ready])
    if (own !== latest || currentScreen() !== screen) throw new Stopped()
    return contentOf(sent)
  }

  /** Reads the server's bill for an action. */
  async function fetch(billId: string, flags?: ReadFlags, ready?: Promise<unknown>): Promise<BillContent> {
    await background.settled()
    latest++
    pending++
    return receive(billId, flags, ready).finally(() => pending--)
  }

  /** Reads the server's bill while no action needs it. */
  const fetchBehind = (flags?: ReadFlags) =>
    receive(bill.id, { autoErrorMsg: false, loading: false, ...flags })

  /**
   * Puts `shown` on the screen, over `theirs` as the server has it. Header and known lines are changed in place, since
   * open popups write into them.
   */
  function show(billId: string, theirs: BillContent, shown = theirs): void {
    versions.startFrom(theirs)
    takeContent(bill.header, shown.header)
    const before = new Map(bill.lines.map((line) => [line.uuid, line]))
    const lines = shown.lines.map((line) => {
      const known = before.get(line.uuid)
      if (known) takeContent(known, line)
      return known ?? line
    })
    Object.assign(bill, { id: billId, lines, outdated: false, stage: 'open' })
    bill.readings++
    knowBills([{ id: billId }])
  }

  /** Shows the server's bill with the user's changes on top. */
  const showMerged = (billId: string, theirs: BillContent, sent?: Sent<Header, Line>) =>
    show(billId, theirs, versions.join(theirs, sent))

  function showIfMoved(theirs: BillContent): void {
    if (versions.sent || versions.isMoved(theirs)) showMerged(bill.id, theirs)
  }

  /** Goes back one screen without a question. */
  function leave(): void {
    bill.stage = 'left'
    $qyGo('BACK')
  }

  /**
   * Reads the server's bill for an action, and puts the user's changes on top. Ends the action if he has to hear of
   * others first, or if its button is gone.
   */
  async function update(action: ActionState, flags?: ReadFlags): Promise<void> {
    const { isOffered = () => true, decidedAt, lookedAt, isBehind } = action
    const read = isBehind ? receive : fetch
    const theirs = await read(bill.id, flags).catch((failure: unknown) => {
      const mayBeGone = versions.mustRead && versions.sent?.isRemoval
      if (!mayBeGone || isLost(failure) || failure instanceof Stopped) throw failure
      // The deletion has succeeded, though its answer was lost.
      leave()
      throw new Stopped()
    })
    // An action that is under way tells the user of others itself. Told here, he would see the action go on.
    if (isBehind && pending) throw new Stopped()
    const { answer, isOther } = versions.sent ?? {}
    // If the bill was just made, or saved by the same action, its news comes from the server itself.
    const isOwnWork = answer === 'stored' && (isOther || lookedAt !== undefined)
    if (decidedAt && !isOwnWork) versions.noteUnseen(theirs)
    action.lookedAt = Date.now()
    showIfMoved(theirs)
    const moved = versions.tell()
    if (!moved && isOffered()) return
    await tellMoved(moved)
    throw new Stopped()
  }

  /** Looks for the new bill that a request without an answer may have made. If it exists, it is edited from then on. */
  async function findNewBill({ content, creation }: Sent<Header, Line>): Promise<boolean> {
    const found = creation && (await findMade(family, creation))
    versions.sent = found ? { content, answer: 'stored', isOther: true } : undefined
    bill.id = found ?? ''
    return Boolean(found)
  }

  /** Finds out what earlier requests have stored, before anything else is sent. */
  async function catchUp(action: ActionState = {}, flags?: ReadFlags): Promise<void> {
    await background.settled()
    if (!versions.mustRead) return
    if (bill.id || (await findNewBill(versions.sent as Sent<Header, Line>))) await update(action, flags)
  }

  /** Shows what others have stored, before anything is sent over it. */
  async function lookAgain(action: ActionState = {}): Promise<void> {
    const flags = { reads: false }
    await catchUp(action, flags)
    const { decidedAt = 0, lookedAt = 0 } = action
    const isFresh = lookedAt >= Math.max(decidedAt, Date.now() - GLANCE)
    if (bill.id && !isFresh) await update(action, flags)
  }

  /** Sends a request, which counts as lost until its answer has come. */
  async function request<Answer>(
    send: () => Promise<Answer>,
    about: Pick<Sent<Header, Line>, 'isRemoval' | 'creation'> = {},
  ): Promise<Answer> {
    const sent: Sent<Header, Line> = { content: deepCopy(content()), ...about }
    latest++
    pending++
    versions.sent = sent
    try {
      const answer = await send()
      sent.answer = 'stored'
      return answer
    } catch (failure) {
      if (!isUnanswered(failure)) sent.answer = 'refused'
      throw failure
    } finally {
      pending--
    }
  }

  // A bill that was being left when the sign-in expired is open again.
  onReturn(() => {
    if (bill.stage === 'left') bill.stage = 'open'
  })

  return Object.assign(bill, {
    family,

    /**
     * Whether the server wants the bill approved; undefined until it has answered, and "unknown" if it keeps failing to
     * answer.
     */
    needsApproval: false as boolean | 'unknown' | undefined,

    /**
     * Reads the bill, or another one in its place. Id and content change together, once `ready` has ended too.
     */
    async read(billId = bill.id, ready?: Promise<unknown>): Promise<void> {
      const stored = await fetch(billId, undefined, ready)
      // Lines that stay keep their keys: drawn anew, they would blink.
      if (billId === bill.id) versions.recognise(stored)
      show(billId, stored)
    },

    /** Begins a new bill. */
    start(header: Header, lines: Line[] = []): void {
      show('', { header, lines: giveKeys(lines) })
    },

    /** During a save, the fields stay until the bill is read again: as plain text, all lines would shrink, and jump. */
    isEditable: (part: BillPart = 'lines') =>
      (!bill.outdated || bill.acting > 0) && family.isEditable(bill.header, part),
    hasLines: () => bill.lines.some(isLive),
    isChanged,

    /**
     * Shows header fields that the server has stored already, such as attachments. They don't count as an edit.
     */
    takeStored(fields: Partial<Header>): void {
      Object.assign(bill.header, fields)
      versions.takeStored(fields)
    },

    /** Shows what the server has found for a line, such as its stock. That doesn't count as an edit. */
    showFound(line: Line, fields: Partial<Line>): void {
      Object.assign(line, fields)
      versions.takeFound(line, fields)
    },

    /** Names a header field that decides which goods fit, such as the supplier: a change of it clears the lines. */
    linesDependOn(field: string): void {
      versions.basis.add(field)
    },

    payload: () => payload(),

    /** Returns the last request that may have stored something, until the bill has been read after it. */
    unread: () => (versions.mustRead ? versions.sent : undefined),
    catchUp,
    lookAgain,

    /**
     * Shows what others have changed after a refusal, which may be due to that. The next try reads the bill anyway, so
     * this reading ends early if it takes too long.
     */
    async followRefusal(failure: unknown): Promise<void> {
      const isRefusal = !(failure instanceof Error || isLost(failure) || failure === lastRefusal)
      if (!isRefusal || !bill.id || versions.mustRead || bill.stage !== 'open') return
      lastRefusal = failure
      const reading = new AbortController()
      const timer = setTimeout(() => reading.abort(), PATIENCE)
      const theirs = await fetchBehind({ loading: true, signal: reading.signal }).catch(() => undefined)
      clearTimeout(timer)
      if (!theirs) return
      showIfMoved(theirs)
      const moved = versions.tell()
      if (moved) await tellMoved(moved)
    },

    /** Reads the server's bill and keeps the user's changes. */
    async refresh(): Promise<void> {
      versions.outdate()
      await catchUp({ isBehind: true })
    },

    /**
     * Has the server make a bill of the content and `more`, and returns its answer. After a lost answer
     * `catchUp` looks for that bill, so that it isn't made twice.
     */
    async make<Answer>(send: (content: object) => Promise<Answer>, more: object = {}): Promise<Answer> {
      const { detailAdd, detailMdf: _none, detailDel: _neither, ...header } = payload()
      const accountDTO = { id: store.loginer.loginerId }
      const body = { ...header, detailAdd: detailAdd ?? [], accountDTO, ...more }
      markOutdated(family.list)
      return request(() => send(body), { creation: { content: body, known: knownBills() } })
    },

    /** Sends the bill's content. Until the server's bill has been read again, this one can't be edited. */
    async send<Answer>(
      send: (content: BillPayload<Header, Line>) => Promise<Answer>,
      action?: ActionState,
    ): Promise<Answer> {
      await lookAgain(action)
      const answer = await request(() => send(payload()))
      bill.outdated = true
      return answer
    },

    /**
     * Stores the header and the edited lines while the user types on; new and removed lines wait for the next
     * save. Shows neither a loading indicator nor what others have stored: nothing moves while the user is
     * typing.
     */
    storeBehind(send: (content: BillPayload<Header, Line>) => Promise<unknown>): void {
      const isBusy = waitingScreen.value || isSending() || background.isRunning() || versions.mustRead
      if (isBusy || !isChanged()) return
      async function save(signal: AbortSignal): Promise<void> {
        const { content: sent, isStored } = versions.forBackground(await fetchBehind({ signal }))
        await send({ ...payload(sent), detailAdd: null, detailDel: null })
        isStored()
      }
      background.start(save)
    },

    /**
     * Stores lines that a popup still holds, such as picked goods, joined to the bill's by `join`, which may end the
     * action. The bill itself gets them when it is read again: if the server refuses them, they are still in the popup.
     */
    async storeJoined(
      join: (lines: Line[]) => Line[] | Promise<Line[]>,
      send: (content: BillPayload<Header, Line>) => Promise<unknown>,
    ): Promise<void> {
      versions.isPicking = true
      await lookAgain().finally(() => (versions.isPicking = false))
      const lines = await join(bill.lines)
      await request(() => send(payload({ header: bill.header, lines })))
      bill.outdated = true
    },

    /**
     * Goes on with the bill that the server has just stored, or made, of the content. What the user types
     * meanwhile stays.
     */
    async goOn(billId = bill.id): Promise<void> {
      versions.sent = { content: deepCopy(content()), answer: 'stored', isOther: billId !== bill.id }
      Object.assign(bill, { id: billId, outdated: false, stage: 'open' })
      await catchUp()
    },

    /** Shows the copy that the server has made of `sent`, with the user's changes since then. */
    async takeCopy(billId: string, sent: BillContent): Promise<void> {
      // The copy has the user's changes, so leaving now loses nothing and asks no question.
      bill.stage = 'left'
      try {
        showMerged(billId, await fetch(billId), { content: sent, answer: 'stored', isOther: true })
      } finally {
        bill.stage = 'open'
      }
    },

    /**
     * Shows what the server has changed outside the content, such as issued goods, without an indicator: a
     * success message may still be shown.
     */
    async refreshBehind(): Promise<void> {
      const theirs = await fetchBehind().catch(fallBackTo(undefined))
      // A popup that was opened meanwhile works on the present lines, and would put old values back.
      if (theirs && !openPopups.some(({ shown }) => shown)) showIfMoved(theirs)
    },

    content: () => deepCopy(content()),

    /**
     * Returns a function that puts back header and lines as they are now, for an action that tries out copies of the
     * lines. What others have stored since then is unseen again, so the next reading merges it.
     */
    keep(): () => void {
      const { id, lines } = bill
      const header = deepCopy(toRaw(bill.header))
      const { read, stored, sent } = versions
      return () => {
        if (bill.id !== id) return
        Object.assign(versions, { read, stored, sent })
        takeContent(bill.header, header)
        bill.lines = lines
      }
    },

    /** Deletes the bill. It then counts as left: going back to the list asks no question. */
    async remove<Answer>(
      send: (content: BillPayload<Header, Line>) => Promise<Answer>,
      action?: ActionState,
    ): Promise<Answer> {
      await lookAgain(action)
      const answer = await request(() => send(payload()), { isRemoval: true })
      bill.stage = 'left'
      return answer
    },

    leave,

    clearLines(): void {
      bill.lines = clearLines(bill.lines)
    },
  })
}

/** With `Type` the compiler knows the functions that buttons may ask for. */
export type BillEditor<
  Header extends object,
  Line extends BillLine,
  Type extends BillType = BillType,
> = ReturnType<typeof useBillEditor<Header, Line, Type>>
/** Any family's bill. */
export type AnyBill = BillEditor<object, BillLine>
