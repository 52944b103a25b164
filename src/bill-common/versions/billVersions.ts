import { deepCopy } from '@/core/pure/records'
import type { BillPart, FamilyDefinition } from '../family'
import type { Making } from '../findMade'
import { usualKey, type BillLine } from '../lines'
import type { Moved } from '../tellMoved'
import { finderIn, take, type Content } from './compare'
import { hasEdits } from './edits'
import { mergeBills, type Merged } from './merge'
import { afterSave, newsIn, newsWatch, placeIn, placesOf } from './news'
import { recognise } from './recognise'
import { tellLines, tellLost } from './told'

/** A request that may have changed the server's bill. Its effect is known when that has been read. */
export interface Sent<Header, Line> {
  content: Content<Header, Line>
  /** What the server has said. It may have stored something although it has refused the whole; none: nothing came. */
  answer?: 'stored' | 'refused'
  isRemoval?: boolean
  /** It has made another bill, whose lines have ids of their own. */
  isOther?: boolean
  /** It was to make a new bill. */
  making?: Making
}

const HEADER = '单据信息'

interface Untold {
  lost: string[]
  contested: string[]
  /** Lines in which somebody who decides about the bill has not seen something; none where that is in the header. */
  changed?: string[]
}

/**
 * The versions of one bill: as it was `read`, as it is `stored`, as it was `sent`, and (`mine`) as the user has it now.
 * Each reading brings the server's present one, `theirs`.
 */
export class BillVersions<Header extends object, Line extends BillLine> {
  read = { header: {}, lines: [] } as object as Content<Header, Line>
  /** The same, with what was stored in the background since. */
  stored = this.read
  sent?: Sent<Header, Line>

  private untold: Untold = { lost: [], contested: [] }
  /** Places in which the screen shows what was found or stored apart from the bill. */
  private apart = new Set<string>()
  private isWorthASight = newsWatch()
  private keyOf = (line: Line) => this.family.lineKey?.(line) ?? usualKey(line, this.family.houseOf?.(line))

  constructor(
    private family: FamilyDefinition<Header, Line>,
    private mine: () => Content<Header, Line>,
  ) {}

  /** Nothing else may be sent before the server's bill has been read. */
  get isUnanswered(): boolean {
    return this.sent !== undefined && this.sent.answer !== 'refused'
  }

  /** The server's bill was read, and is on the screen. */
  take(theirs: Content<Header, Line>): void {
    this.stored = this.read = deepCopy(theirs)
    this.sent = undefined
  }

  isChanged = (): boolean => hasEdits(this.mine(), this.stored)

  isMoved(theirs: Content<Header, Line>): boolean {
    return placesOf(newsIn(theirs, [this.stored], this.family.innerLines)).length > 0
  }

  /** Gives the server's lines the keys that they have here. */
  recognise(theirs: Content<Header, Line>, sent = this.sent): void {
    const { innerLines, figures } = this.family
    recognise(theirs.lines, this.mine().lines, sent?.content.lines ?? [], {
      keyOf: this.keyOf,
      innerLines,
      figures,
      isStored: sent?.answer === 'stored',
      isOther: sent?.isOther,
    })
  }

  private merge(theirs: Content<Header, Line>, sent = this.sent): Merged<Header, Line> {
    this.recognise(theirs, sent)
    const before =
      sent?.answer === 'stored' ? { read: sent.content } : { read: this.stored, sent: sent?.content }
    return mergeBills(this.mine(), theirs, before, this.family, this.keyOf)
  }

  /** The server's bill with what the user has changed, as far as it still takes that. `tell` has what is in the way. */
  join(theirs: Content<Header, Line>, sent = this.sent): Content<Header, Line> {
    const merged = this.merge(theirs, sent)
    const { stored, family, untold } = this
    const { figures } = family
    /** Some parts are open where others are closed. Only a part that was closed since then takes nothing. */
    const takes = (part: BillPart) =>
      family.isEditable(theirs.header, part) || !family.isEditable(stored.header, part)
    const [takesHeader, takesLines] = [takes('header'), takes('lines')]
    const [now, before] = [finderIn(theirs.lines), finderIn(stored.lines)]
    const lost = takesLines ? merged.lost : [...merged.edited, ...merged.lost]
    untold.lost = [
      ...untold.lost,
      ...(merged.isHeaderEdited && !takesHeader ? [HEADER] : []),
      ...tellLost(lost, (line) => now(line) ?? before(line), figures),
    ]
    untold.contested = [
      ...untold.contested,
      ...(merged.contestedFields.length && takesHeader ? [HEADER] : []),
      ...(takesLines ? tellLines(merged.contested, figures) : []),
    ]
    return {
      header: takesHeader ? merged.header : theirs.header,
      lines: takesLines ? merged.lines : theirs.lines,
    }
  }

  /** Notes what others have changed, where somebody who decides about the bill has neither seen nor typed it. */
  noteUnseen(theirs: Content<Header, Line>): void {
    const { read, stored, sent, family } = this
    if (sent) this.recognise(theirs)
    const saved = [...(stored === read ? [] : [stored]), ...(sent ? [sent.content] : [])]
    const made = saved.map(({ header, lines }) => {
      const whole = { header: { ...header, ...family.sentFields?.(header, lines) }, lines }
      return afterSave(whole, read, theirs, family.dateField)
    })
    const news = newsIn(theirs, [stored, this.mine(), ...made], family.innerLines)
    if (!this.isWorthASight(placesOf(news).filter((place) => !this.apart.has(place)))) return
    this.untold.changed = tellLines(news.lines, family.figures)
  }

  /** Gives what the user has to hear before anything else is sent. He hears it once. */
  tell(): Moved | undefined {
    const { lost, contested, changed } = this.untold
    this.untold = { lost: [], contested: [] }
    const told = [...lost, ...contested]
    return changed || told.length
      ? { lost, contested, changed: changed?.filter((name) => !told.includes(name)) }
      : undefined
  }

  /**
   * The bill for a save in the background: what both have changed stays out, and is told at the next save. `isStored`
   * takes the rest for stored.
   */
  forBackground(theirs?: Content<Header, Line>): { content: Content<Header, Line>; isStored: () => void } {
    const mine = deepCopy(this.mine())
    const merged = theirs && this.isMoved(theirs) ? this.merge(theirs) : undefined
    const isLeft = finderIn<BillLine>([
      ...(merged?.lost ?? []),
      ...(merged?.contested ?? []).map(({ line }) => line),
    ])
    const fields = merged?.contestedFields ?? []
    const { header, lines } = merged ?? mine
    return {
      content: {
        header: { ...header, ...(theirs && take(theirs.header, fields)) },
        lines: lines.filter((line) => !isLeft(line)),
      },
      isStored: () => {
        const { stored } = this
        const edited = finderIn(mine.lines.filter((line) => line.changeType === 'edit' && !isLeft(line)))
        this.stored = {
          header: { ...mine.header, ...take(stored.header, fields) },
          lines: stored.lines.map((line) => edited(line) ?? line),
        }
      },
    }
  }

  /** Fields of the header that the server has stored apart from the bill are no change. */
  takeFields(fields: Partial<Header>): void {
    for (const name of Object.keys(fields)) this.apart.add(name)
    Object.assign(this.stored.header, deepCopy(fields))
  }

  /** Nor is what it has found for a line. */
  takeFound(line: Line, fields: Partial<Line>): void {
    for (const name of Object.keys(fields)) this.apart.add(placeIn(line, name))
    for (const { lines } of [this.stored, ...(this.sent ? [this.sent.content] : [])]) {
      Object.assign(lines.find(({ uuid }) => uuid === line.uuid) ?? {}, deepCopy(fields))
    }
  }
}
