import { deepCopy } from '@/core/pure/records'
import type { BillPart, FamilyDefinition } from './family'
import type { Making } from './findMade'
import { usualKey, type BillLine } from './lines'
import { contestedNames, namesOf } from './lineNames'
import { mergeBills, type Merged } from './merge'
import { recognise } from './recognise'
import { afterSave, newsIn, newsWatch, placeIn } from './news'
import { hasEdits, payloadOf, type BillPayload } from './payload'
import { finderIn, take, type Content } from './versions'

/** A request whose effect is unknown until the server's bill has been read. */
export interface Sent<Header, Line> {
  content: Content<Header, Line>
  /** The server has said that it has stored it. */
  isStored?: boolean
  isRemoval?: boolean
  /** It has made another bill, whose lines have ids of their own. */
  isOther?: boolean
  /** It was to make a new bill. */
  making?: Making
}

/** What the user has to hear before anything else is sent. */
export interface Untold {
  /** What can't be stored any more. */
  lost: string[]
  /** What others have stored of the same that he has changed. */
  contested: string[]
}

/** What is known of one bill: as it was read, as it was sent, and (`mine`) as the user has it now. No requests. */
export class BillVersions<Header extends object, Line extends BillLine> {
  private keyOf = (line: Line) => this.family.lineKey?.(line) ?? usualKey(line, this.family.houseOf?.(line))
  private isWorthASight = newsWatch()
  /** Where the screen shows what was found or stored by itself, whatever the bill says. */
  private own = new Set<string>()
  private untold: Untold = { lost: [], contested: [] }

  constructor(
    private family: FamilyDefinition<Header, Line>,
    private mine: () => Content<Header, Line>,
  ) {}

  /** As it was read or begun, with what was stored in the background since. */
  stored = { header: {}, lines: [] } as object as Content<Header, Line>
  read = this.stored
  unanswered?: Sent<Header, Line>
  /** What the latest request held. The server may have stored it although it has refused something. */
  tried?: Content<Header, Line>

  took(content: Content<Header, Line>): void {
    this.stored = this.read = deepCopy(content)
    this.unanswered = this.tried = undefined
  }

  /** Lines of the server's bill that are known get their keys. */
  recognise(theirs: Content<Header, Line>, sent: Partial<Sent<Header, Line>> = {}): void {
    const { lines } = this.mine()
    const how = { ...this.family, ...sent, keyOf: this.keyOf }
    recognise(theirs.lines, lines, (sent.content ?? { lines }).lines, how)
  }

  isChanged = () => hasEdits(this.mine(), this.stored)
  isMoved = (theirs: Content<Header, Line>) =>
    newsIn(theirs, [this.stored], this.family.innerLines).length > 0
  /** Lines that are as they were stored don't travel, though they were opened. */
  payload = (held: Content<Header, Line>): BillPayload<Header, Line> =>
    payloadOf(this.family, held, this.stored)

  /** The server's bill with all that the user has changed. */
  private merge(
    theirs: Content<Header, Line>,
    sent: Sent<Header, Line> = { content: this.stored },
  ): Merged<Header, Line> {
    this.recognise(theirs, sent)
    const before = { read: sent.isStored ? sent.content : this.stored, sent: sent.content }
    return mergeBills(this.mine(), theirs, before, this.family, this.keyOf)
  }

  /** The same as far as the bill still takes it. What the user has to know of it waits in `tell`. */
  rebase(theirs: Content<Header, Line>, sent?: Sent<Header, Line>): Content<Header, Line> {
    const merged = this.merge(theirs, sent)
    const { stored, family, untold } = this
    /** Some of what can be typed is open where the rest is closed: only what was closed since then takes nothing. */
    const takes = (part: BillPart) =>
      family.isEditable(theirs.header, part) || !family.isEditable(stored.header, part)
    const [takesHeader, takesLines] = [takes('header'), takes('lines')]
    const [now, before] = [finderIn(theirs.lines), finderIn(stored.lines)]
    const gone = takesLines ? merged.gone : [...merged.edited, ...merged.gone]
    if (merged.isHeaderEdited && !takesHeader) untold.lost.push('单据信息')
    untold.lost.push(...namesOf(gone, family, (line) => now(line) ?? before(line)))
    if (takesHeader && merged.contestedFields.length) untold.contested.push('单据信息')
    if (takesLines) untold.contested.push(...contestedNames(merged.contested, family))
    return {
      header: takesHeader ? merged.header : theirs.header,
      lines: takesLines ? merged.lines : theirs.lines,
    }
  }

  /** What the user has to be told, once. */
  tell(): Untold {
    const { untold } = this
    this.untold = { lost: [], contested: [] }
    return untold
  }

  /** What a save in the background may send: nothing that both have changed, which the user is told at the next one. */
  uncontested(theirs?: Content<Header, Line>): {
    content: Content<Header, Line>
    /** Takes it for stored. */
    took: () => void
  } {
    const mine = deepCopy(this.mine())
    const merged = theirs && this.isMoved(theirs) ? this.merge(theirs) : undefined
    const isLeft = finderIn<BillLine>([
      ...(merged?.gone ?? []),
      ...(merged?.contested ?? []).map(({ line }) => line),
    ])
    const fields = merged?.contestedFields ?? []
    const held = merged ?? mine
    const { stored } = this
    return {
      content: {
        header: { ...held.header, ...(theirs && take(theirs.header, fields)) },
        lines: held.lines.filter((line) => !isLeft(line)),
      },
      took: () => {
        const edited = finderIn(mine.lines.filter((line) => line.changeType === 'edit' && !isLeft(line)))
        const header = { ...mine.header, ...take(stored.header, fields) }
        this.stored = { header, lines: stored.lines.map((line) => edited(line) ?? line) }
      },
    }
  }

  /** Whether the server says anything that the user has neither seen nor typed. `sent` may have been stored. */
  isUnseen(theirs: Content<Header, Line>, sent?: Content<Header, Line>): boolean {
    if (sent) this.recognise(theirs, { content: sent })
    const { stored, read } = this
    const saved = [...(stored === read ? [] : [stored]), ...(sent ? [sent] : [])]
    const made = saved.map(({ header, lines }) => {
      const whole = { header: { ...header, ...this.family.sentFields?.(header, lines) }, lines }
      return afterSave(whole, read, theirs, this.family.dateField)
    })
    const news = newsIn(theirs, [stored, this.mine(), ...made], this.family.innerLines)
    return this.isWorthASight(news.filter((place) => !this.own.has(place)))
  }

  /** Fields of the header that the server has stored already are no change. */
  tookFields(fields: Partial<Header>): void {
    for (const name of Object.keys(fields)) this.own.add(name)
    Object.assign(this.stored.header, deepCopy(fields))
  }

  /** Nor is what it has found for a line. */
  foundFields(line: Line, fields: Partial<Line>): void {
    for (const name of Object.keys(fields)) this.own.add(placeIn(line, name))
    for (const { lines } of [this.stored, ...(this.unanswered ? [this.unanswered.content] : [])]) {
      Object.assign(lines.find(({ uuid }) => uuid === line.uuid) ?? {}, deepCopy(fields))
    }
  }
}
