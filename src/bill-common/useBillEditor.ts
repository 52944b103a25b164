import { nextTick, onScopeDispose, reactive, toRaw } from 'vue'
import type { ErrorRecord } from '@/core/pure/envelope'
import { endWithoutResult } from '@/core/pure/never'
import { deepCopy, sameRecord } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { answerOf } from './answerOf'
import type { Family, SentBill } from './family'
import {
  changesOf,
  clearLines,
  followStored,
  giveKeys,
  groupLines,
  isLive,
  removeLine,
  type BillLine,
  type LineChanges,
} from './lines'

/** What is sent of a bill: the header with the changed lines. */
export type BillPayload<Header, Line> = Header & LineChanges<Line> & { details: [] }

interface BillState<Header, Line> {
  id: string
  /** Empty until the bill has arrived. */
  header: Header
  /** All lines in one list, removed ones included. */
  lines: Line[]
  /** A save has succeeded, and what it made of the bill has not been read yet. */
  outdated: boolean
  stage: Stage
}

/**
 * - "awaited": there is no content yet, and nothing can be done with it.
 * - "made": the server has made the new bill, which is about to be shown in the place of this one.
 * - "left": the screen goes by itself, and nothing is asked on the way.
 */
type Stage = 'awaited' | 'open' | 'made' | 'left'

/** One open bill, for a details screen (`read`) or a create screen (`start`). */
export function useBillEditor<Header extends object, Line extends BillLine>(
  family: Family<Header, Line>,
  id = '',
) {
  const empty = { id, header: {}, lines: [], outdated: false, stage: 'awaited' }
  const bill = reactive<object>(empty) as BillState<Header, Line>
  let snapshot: { header: object; lines: unknown } = { header: {}, lines: [] }
  /** The new lines of a save whose answer was lost on its way: nobody knows whether the server has them. */
  let unanswered: Line[] | undefined
  let latest = 0
  // Whoever leaves a bill that is still on its way is free at once.
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort(), true)

  const content = () => ({ header: toRaw(bill.header), lines: toRaw(bill.lines) })

  async function takeIn(billId: string, { details, ...header }: SentBill<Header, Line>): Promise<void> {
    const lines = giveKeys(details ?? [])
    for (const line of lines) family.prepareLine?.(line)
    Object.assign(bill, { id: billId, header, lines, outdated: false, stage: 'open' })
    unanswered = undefined
    // Fields that complete their value when they are drawn have done so by then.
    await nextTick()
    snapshot = deepCopy(content())
  }

  async function fetch(billId: string, signal?: AbortSignal): Promise<SentBill<Header, Line>> {
    const turn = ++latest
    const sent = await answerOf(family.read(billId, signal))
    return sent && turn === latest ? sent : endWithoutResult()
  }

  const isChanged = () => !bill.outdated && !sameRecord(snapshot, content())

  /** Follows the server's bill in all that the user has not changed. */
  function keepEdits(added: Line[], { details, ...header }: SentBill<Header, Line>): void {
    const before = snapshot.header as Record<string, unknown>
    const typed = Object.entries(bill.header).filter(([field, value]) => !sameRecord(before[field], value))
    Object.assign(bill.header, header, Object.fromEntries(typed))
    bill.lines = followStored(bill.lines, added, details ?? [])
    // What has come from the server is not typed, should the next answer be lost too.
    Object.assign(before, deepCopy(header))
  }

  /** Nothing is sent before the effect of an earlier save is known. */
  async function catchUp(): Promise<void> {
    if (!bill.outdated && !unanswered) return
    const sent = await fetch(bill.id)
    if (unanswered && isChanged()) keepEdits(unanswered, sent)
    else await takeIn(bill.id, sent)
    unanswered = undefined
  }

  function payload(): BillPayload<Header, Line> {
    const { houseOf } = family
    const lines = houseOf ? groupLines(bill.lines, houseOf).flatMap((group) => group.lines) : bill.lines
    family.completeLines?.(lines, bill.header)
    return { ...bill.header, ...family.sentFields?.(bill.header, lines), ...changesOf(lines), details: [] }
  }

  return Object.assign(bill, {
    family,

    /** Reads the bill, or another one in its place: id and content change together. */
    async read(billId = bill.id): Promise<void> {
      await takeIn(billId, await fetch(billId, leaving.signal))
    },

    /** Begins a new bill. */
    start(header: Header): Promise<void> {
      return takeIn('', header)
    },

    isEditable: () => !bill.outdated && family.isEditable(bill.header),
    hasLines: () => bill.lines.some(isLive),
    isChanged,

    /** Takes over fields that the server has stored already, such as attachments; they are no change. */
    takeStored(fields: Partial<Header>): void {
      Object.assign(bill.header, fields)
      Object.assign(snapshot.header, deepCopy(fields))
    },

    payload,

    /** The body that makes a new bill. */
    newBill() {
      const { detailAdd, detailMdf: _none, detailDel: _neither, ...content } = payload()
      return { ...content, detailAdd: detailAdd ?? [], accountDTO: { id: store.loginer.loginerId } }
    },

    catchUp,

    /** Sends the bill's content. What the server made of it is read before anything else is sent. */
    async send<Answer>(
      request: (content: BillPayload<Header, Line>) => PromiseLike<Answer>,
    ): Promise<Answer> {
      await catchUp()
      const sent = payload()
      try {
        const answer = await answerOf(request(sent))
        bill.outdated = true
        return answer
      } catch (failure) {
        if ((failure as ErrorRecord).code === 5000) unanswered = sent.detailAdd ?? []
        throw failure
      }
    },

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
