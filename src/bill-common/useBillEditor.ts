import { nextTick, onScopeDispose, reactive, toRaw } from 'vue'
import { isLost } from '@/core/pure/envelope'
import { endWithoutResult } from '@/core/pure/never'
import { deepCopy, sameRecord } from '@/core/pure/records'
import { router } from '@/core/router'
import { store } from '@/core/state/store'
import { $qyGo } from '@/device/go'
import { Declined, showAlert } from '@/ui/messages'
import { answerOf } from './answerOf'
import { backgroundSave } from './backgroundSave'
import type { BillPart, Family, SentBill } from './family'
import { keepBill, ownerOfBills, takeKeptBill } from './keptBill'
import {
  changesOf,
  clearLines,
  followStored,
  giveKeys,
  groupLines,
  isLive,
  removeLine,
  usualKey,
  type BillLine,
  type LineChanges,
} from './lines'
import { knowBill } from './makeBill'
import { unstoredNames } from './unstored'

/** What is sent of a bill: the header with the changed lines. */
export type BillPayload<Header, Line> = Header & LineChanges<Line> & { details: [] }

interface BillContent<Header, Line> {
  /** Empty until the bill has arrived. */
  header: Header
  /** All lines in one list, removed ones included. */
  lines: Line[]
}

interface BillState<Header, Line> extends BillContent<Header, Line> {
  id: string
  /** The copy that the server has made, until it is read in the place of this bill. */
  copyId?: string
  /** A save has succeeded, and what it made of the bill has not been read yet. */
  outdated: boolean
  stage: Stage
}

/**
 * - "awaited": there is no content yet, and nothing can be done with it.
 * - "made": the server has made the new bill, which is about to be shown in the place of this one.
 * - "left": the bill is gone, or the screen goes by itself, and nothing is asked on the way.
 */
type Stage = 'awaited' | 'open' | 'made' | 'left'

/** A request whose answer was lost on its way: nobody knows whether the server has done it. */
interface Unanswered<Header, Line> {
  sent: BillContent<Header, Line>
  isRemoval?: boolean
}

/** What is kept of a bill while its user signs in again. */
interface Kept<Header, Line> {
  left: Omit<BillState<Header, Line>, 'stage'>
  snapshot: BillContent<Header, Line>
  unanswered?: Unanswered<Header, Line>
}

/** One open bill, for a details screen (`read`) or a create screen (`start`). */
export function useBillEditor<Header extends object, Line extends BillLine>(
  family: Family<Header, Line>,
  id = '',
) {
  type Content = BillContent<Header, Line>
  const empty = { id, header: {}, lines: [], outdated: false, stage: 'awaited' }
  const bill = reactive<object>(empty) as BillState<Header, Line>
  /** The bill as it was read or begun. */
  let snapshot = { header: {}, lines: [] } as object as Content
  let unanswered: Unanswered<Header, Line> | undefined
  let latest = 0
  const background = backgroundSave()
  // Whoever leaves a bill that is still on its way is free at once.
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort(), true)

  const content = (): Content => ({ header: toRaw(bill.header), lines: toRaw(bill.lines) })

  function contentOf({ details, ...sent }: SentBill<Header, Line>): Content {
    const header = sent as Partial<Record<string, unknown[]>>
    const held = bill.header as typeof header
    for (const list of family.keptLists ?? []) {
      if (!header[list]?.length) header[list] = held[list] ?? []
    }
    const lines = giveKeys(details ?? [])
    for (const line of lines) family.prepareLine?.(line, header as object as Header)
    return { header: header as object as Header, lines }
  }

  async function takeIn(billId: string, arrived: Content): Promise<void> {
    Object.assign(bill, { id: billId, ...arrived, copyId: undefined, outdated: false, stage: 'open' })
    unanswered = undefined
    if (billId) knowBill(billId)
    // Fields that complete their value when they are drawn have done so by then.
    await nextTick()
    snapshot = deepCopy(content())
  }

  async function fetch(billId: string, signal?: AbortSignal): Promise<Content> {
    await background.settled()
    const turn = ++latest
    const sent = await answerOf(family.read(billId, signal))
    return sent && turn === latest ? contentOf(sent) : endWithoutResult()
  }

  const isChanged = () => !bill.outdated && !sameRecord(snapshot, content())

  const keyOf = (line: Line) => family.lineKey?.(line) ?? usualKey(line, family.houseOf?.(line))

  /** Follows the server's bill in all that the user has not changed. */
  function keepEdits(sent: readonly Line[], { header, lines }: Content): void {
    const before = snapshot.header as Record<string, unknown>
    const typed = Object.entries(bill.header).filter(([field, value]) => !sameRecord(before[field], value))
    Object.assign(bill.header, header, Object.fromEntries(typed))
    const added = sent.filter(({ changeType }) => changeType === 'add')
    bill.lines = followStored(bill.lines, added, lines, keyOf)
    for (const line of bill.lines) {
      const before = sent.find(({ uuid }) => uuid === line.uuid)
      const stored = lines.find(({ id }) => id === line.id)
      if (before && stored) family.followLine?.(line, before, stored)
    }
    // What has come from the server is not typed, should the next answer be lost too.
    Object.assign(before, deepCopy(header))
  }

  /** Goes back one screen, and asks nothing on the way. */
  function leave(): void {
    bill.stage = 'left'
    $qyGo('BACK')
  }

  /** Reads what has become of the bill; one that was deleted meanwhile is left. */
  async function fetchAgain(): Promise<Content> {
    try {
      return await fetch(bill.id)
    } catch (failure) {
      if (!unanswered?.isRemoval || isLost(failure)) throw failure
      leave()
      return endWithoutResult()
    }
  }

  /**
   * Nothing is sent before the effect of earlier requests is known. When the server's bill turns out to be
   * further than the one on the screen, the user sees it as it is now, and what could not be stored is named;
   * then the action ends, and so it does when `isOffered` no longer holds.
   */
  async function catchUp(isOffered: () => boolean = () => true): Promise<void> {
    await background.settled()
    if (!bill.outdated && !unanswered) return
    const wasEditable = family.isEditable(bill.header)
    const stored = await fetchAgain()
    let lost: string[] = []
    if (unanswered && isChanged() && family.isEditable(stored.header)) {
      keepEdits(unanswered.sent.lines, stored)
      unanswered = undefined
    } else {
      if (unanswered && wasEditable) lost = unstoredNames(snapshot, unanswered.sent, content(), stored)
      await takeIn(bill.id, stored)
    }
    if (!lost.length && isOffered()) return
    const message = lost.length ? `以下修改没有保存：<br/>${lost.join('、')}` : '请核对后再操作'
    await showAlert({ message: `单据状态已改变，${message}` })
    throw new Declined()
  }

  function payload(of: readonly Line[] = bill.lines): BillPayload<Header, Line> {
    const { houseOf } = family
    const lines = houseOf ? groupLines(of, houseOf).flatMap((group) => group.lines) : of
    family.completeLines?.(lines, bill.header)
    const changes = changesOf(lines, family.lineKeyName)
    return { ...bill.header, ...family.sentFields?.(bill.header, lines), ...changes, details: [] }
  }

  /** Sends the content, and remembers what was sent while nobody knows whether it has arrived. */
  async function request<Answer>(
    send: (content: BillPayload<Header, Line>) => PromiseLike<Answer>,
    isRemoval?: boolean,
  ): Promise<Answer> {
    const body = payload()
    const sent = deepCopy(content())
    try {
      return await answerOf(send(body))
    } catch (failure) {
      if (isLost(failure)) unanswered = { sent, isRemoval }
      throw failure
    }
  }

  // When the sign-in expires, the open bill waits for the same user to sign in again.
  let kept = takeKeptBill() as Kept<Header, Line> | undefined
  const owner = ownerOfBills()
  const { name, query } = router.currentRoute.value
  onScopeDispose(() => {
    if (bill.stage !== 'open' || router.currentRoute.value.path !== '/login' || !name) return
    const { id: orderId, outdated } = bill
    const place = { name, query: orderId ? { ...query, orderId } : query }
    const left = { id: orderId, outdated, ...content() }
    keepBill({ owner, list: family.list, place, content: { left, snapshot, unanswered } })
  }, true)

  /** Goes on where the user was; a stored bill is treated as after a lost answer. */
  async function resume(): Promise<boolean> {
    if (!kept) return false
    Object.assign(bill, kept.left, { stage: 'open' })
    snapshot = kept.snapshot
    unanswered = kept.unanswered ?? (bill.id ? { sent: kept.snapshot } : undefined)
    kept = undefined
    await catchUp()
    return true
  }

  return Object.assign(bill, {
    family,

    /** Reads the bill, or another one in its place: id and content change together. */
    async read(billId = bill.id): Promise<void> {
      if (await resume()) return
      await takeIn(billId, await fetch(billId, leaving.signal))
    },

    /** Begins a new bill, which may have lines already. False when one goes on that was begun before. */
    async start(header: Header, lines: Line[] = []): Promise<boolean> {
      if (await resume()) return false
      await takeIn('', { header, lines: giveKeys(lines) })
      return true
    },

    isEditable: (part: BillPart = 'lines') => !bill.outdated && family.isEditable(bill.header, part),
    hasLines: () => bill.lines.some(isLive),
    isChanged,

    /** Takes over fields that the server has stored already, such as attachments; they are no change. */
    takeStored(fields: Partial<Header>): void {
      Object.assign(bill.header, fields)
      Object.assign(snapshot.header, deepCopy(fields))
    },

    payload: () => payload(),

    /** The body that makes a new bill. */
    newBill() {
      const { detailAdd, detailMdf: _none, detailDel: _neither, ...content } = payload()
      return { ...content, detailAdd: detailAdd ?? [], accountDTO: { id: store.loginer.loginerId } }
    },

    catchUp,

    /** Brings the bill up to date as after a lost answer: what the user has typed stays. */
    async refresh(isOffered?: () => boolean): Promise<void> {
      unanswered ??= { sent: deepCopy(content()) }
      await catchUp(isOffered)
    },

    /** Sends the bill's content. What the server made of it is read before anything else is sent. */
    async send<Answer>(
      send: (content: BillPayload<Header, Line>) => PromiseLike<Answer>,
      isOffered?: () => boolean,
    ): Promise<Answer> {
      await catchUp(isOffered)
      const answer = await request(send)
      bill.outdated = true
      return answer
    },

    /**
     * Stores the header and the edited lines while the user types on. Only what was sent counts as saved; new and
     * removed lines wait for the next save. The request shows neither indicator nor failure by itself.
     */
    storeBehind(send: (content: BillPayload<Header, Line>) => PromiseLike<unknown>): void {
      if (background.isRunning() || bill.outdated || unanswered || !isChanged()) return
      const body = { ...payload(), detailAdd: null, detailDel: null }
      const { header, lines } = deepCopy(content())
      const edited = new Map(
        lines.filter(({ changeType }) => changeType === 'edit').map((line) => [line.uuid, line]),
      )
      background.start(send(body), () => {
        snapshot = { header, lines: snapshot.lines.map((line) => edited.get(line.uuid) ?? line) }
      })
    },

    /**
     * Stores lines that a popup still holds, such as picked goods. `join` puts them beside the bill's, which has
     * them when it is read again: after a refusal they are the popup's as before. Nothing of the bill's own may be
     * unsaved.
     */
    async storeJoined(
      join: (lines: Line[]) => Line[],
      send: (content: BillPayload<Header, Line>) => PromiseLike<unknown>,
    ): Promise<void> {
      await catchUp()
      try {
        await answerOf(send(payload(join(bill.lines))))
      } catch (failure) {
        // They may have arrived: only the server's bill tells.
        bill.outdated = isLost(failure)
        throw failure
      }
      bill.outdated = true
    },

    /**
     * Goes on with what the server has made of content that it has just stored, while the user works on.
     * Until that has been read, the answer counts as lost: new lines are known again, and edits stay.
     */
    async goOn(billId = bill.id): Promise<void> {
      unanswered = { sent: deepCopy(content()) }
      Object.assign(bill, { id: billId, outdated: false, stage: 'open' })
      await takeIn(billId, await fetch(billId))
    },

    /** Has the bill deleted. From then on it counts as left: nothing is asked on the way to the list. */
    async remove<Answer>(
      send: (content: BillPayload<Header, Line>) => PromiseLike<Answer>,
      isOffered?: () => boolean,
    ): Promise<Answer> {
      await catchUp(isOffered)
      const answer = await request(send, true)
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

export type BillEditor<Header extends object, Line extends BillLine> = ReturnType<
  typeof useBillEditor<Header, Line>
>
/** Any family's bill, for what works on all of them. */
export type AnyBill = BillEditor<object, BillLine>
