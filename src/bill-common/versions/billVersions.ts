import { deepCopy } from '@/core/pure/records'
import type { BillPart, Family } from '../family'
import type { Creation } from '../findMade'
import { usualKey, type BillLine } from '../lines'
import type { Moved } from '../tellMoved'
import { finderIn, pick, type Content } from './compare'
import { hasEdits } from './edits'
import { mergeBills, withArrived, type Merged } from './merge'
import { afterSave, newsIn, newsWatch, placeIn, placesOf } from './news'
import { recognise } from './recognise'
import { tellLines, tellLost } from './told'

/** A request that may have changed the server's bill. Its effect is known once that bill has been read. */
export interface Sent<Header, Line> {
  content: Content<Header, Line>
  /** The server's answer; undefined if none came. A refused request may have been stored in part. */
  answer?: 'stored' | 'refused'
  isRemoval?: boolean
  /** The request has made another bill, whose lines have ids of their own. */
  isOther?: boolean
  /** Set if the request creates a bill. */
  creation?: Creation
}

const HEADER = '单据信息'

interface Untold {
  lost: string[]
  contested: string[]
  /**
   * Lines in which others have changed something that the user hasn't seen; empty if they have changed only the
   * header.
   */
  changed?: string[]
}

/**
 * The versions of one bill: as it was `read`, as it was `sent` in the last request, and as the user has it
 * (`mine`). Each reading brings the server's present version, `theirs`, which `join` merges with the others.
 */
export class BillVersions<Header extends object, Line extends BillLine> {
  read = { header: {}, lines: [] } as object as Content<Header, Line>
  /** `read`, with the changes that were saved in the background since. */
  stored = this.read
  sent?: Sent<Header, Line>
  /** The header fields on which the lines depend, such as the supplier. */
  basis = new Set<string>()
  /** The user has picked goods that join the lines only after the server has stored them. */
  isPicking = false

  /** `stored`, with the changes of a save in the background whose answer hasn't come. It may have arrived. */
  private sentBehind?: Content<Header, Line>
  private untold: Untold = { lost: [], contested: [] }
  /** Places on the screen whose values were looked up or stored apart from the bill: no news to the user. */
  private storedApart = new Set<string>()
  private isWorthASight = newsWatch()
  private keyOf = (line: Line) => this.family.lineKey?.(line) ?? usualKey(line, this.family.houseOf?.(line))

  constructor(
    private family: Family<Header, Line>,
    private mine: () => Content<Header, Line>,
  ) {}

  /**
   * Whether a request was sent since the last reading, and may have been stored. The bill must be read before
   * the next one.
   */
  get mustRead(): boolean {
    return this.sent !== undefined && this.sent.answer !== 'refused'
  }

  /** Makes `mustRead` true, though no request was sent, as after a new sign-in. */
  outdate(): void {
    if (!this.mustRead) this.sent = { content: this.sent?.content ?? this.sentBehind ?? this.stored }
  }

  /** Starts anew from the server's bill, once the screen shows it. */
  startFrom(theirs: Content<Header, Line>): void {
    this.stored = this.read = deepCopy(theirs)
    this.sent = this.sentBehind = undefined
  }

  isChanged = (): boolean => hasEdits(this.mine(), this.stored, this.family.innerLines)

  isMoved(theirs: Content<Header, Line>): boolean {
    return placesOf(newsIn(theirs, [this.stored], this.family)).length > 0
  }

  /** Gives the server's lines the keys (`uuid`) that they have on the screen. */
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
      sent?.answer === 'stored'
        ? { read: sent.content }
        : { read: this.stored, sent: sent?.content ?? this.sentBehind }
    const { keyOf, basis, isPicking } = this
    return mergeBills(this.mine(), theirs, before, this.family, { keyOf, basis, isPicking })
  }

  /**
   * Returns the server's bill with the user's changes, as far as it can still be edited. `tell` names the
   * others.
   */
  join(theirs: Content<Header, Line>, sent = this.sent): Content<Header, Line> {
    const merged = this.merge(theirs, sent)
    const { stored, family, untold } = this
    const { figures } = family
    /**
     * Whether a part takes changes. Only one that was closed since the last reading refuses them: some parts
     * are always closed, and filled in by the client.
     */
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

  /**
   * Notes what others have changed and the user has neither seen nor typed, for `tell`. Needed only where the
   * user decides about the bill.
   */
  noteUnseen(theirs: Content<Header, Line>): void {
    const { read, stored, sent, sentBehind, family } = this
    if (sent) this.recognise(theirs)
    const last = sent?.content ?? sentBehind
    const saved = [...(stored === read ? [] : [stored]), ...(last ? [last] : [])]
    const made = saved.map(({ header, lines }) => {
      const whole = { header: { ...header, ...family.sentFields?.(header, lines) }, lines }
      return afterSave(whole, read, theirs, family)
    })
    const news = newsIn(theirs, [stored, this.mine(), ...made], family)
    if (!this.isWorthASight(placesOf(news).filter((place) => !this.storedApart.has(place)))) return
    this.untold.changed = tellLines(news.lines, family.figures)
  }

  /** Returns, once, what the user has to hear before anything else is sent. */
  tell(): Moved | undefined {
    const { lost, contested, changed } = this.untold
    this.untold = { lost: [], contested: [] }
    const told = [...lost, ...contested]
    return changed || told.length
      ? { lost, contested, changed: changed?.filter((name) => !told.includes(name)) }
      : undefined
  }

  /**
   * Returns the content of a save in the background. Fields that both sides have changed are left out, and told
   * at the next save. `isStored` counts the rest as stored.
   */
  forBackground(theirs: Content<Header, Line>): { content: Content<Header, Line>; isStored: () => void } {
    const mine = deepCopy(this.mine())
    const { stored: read, sentBehind: sent } = this
    if (sent) this.stored = withArrived(theirs, { read, sent }, this.family)
    const merged = this.isMoved(theirs) ? this.merge(theirs) : undefined
    const isLeft = finderIn<BillLine>([
      ...(merged?.lost ?? []),
      ...(merged?.contested ?? []).map(({ line }) => line),
    ])
    // The supplier waits for the next save, as new and removed lines do.
    const fields = [...(merged?.contestedFields ?? []), ...this.basis]
    const { header, lines } = merged ?? mine
    const edited = finderIn(mine.lines.filter((line) => line.changeType === 'edit' && !isLeft(line)))
    const saved = {
      header: { ...mine.header, ...pick(this.stored.header, fields) },
      lines: this.stored.lines.map((line) => edited(line) ?? line),
    }
    this.sentBehind = saved
    return {
      content: {
        header: { ...header, ...pick(theirs.header, fields) },
        lines: lines.filter((line) => !isLeft(line)),
      },
      isStored: () => {
        this.stored = saved
        this.sentBehind = undefined
      },
    }
  }

  /** The versions that the server's next one is compared with. */
  private get known(): Content<Header, Line>[] {
    return [this.stored, ...(this.sent ? [this.sent.content] : [])]
  }

  /** Header fields that were stored apart from the bill don't count as edits. */
  takeStored(fields: Partial<Header>): void {
    for (const name of Object.keys(fields)) this.storedApart.add(name)
    for (const { header } of this.known) Object.assign(header, deepCopy(fields))
  }

  /** Values that the server has found for a line don't count as edits. */
  takeFound(line: Line, fields: Partial<Line>): void {
    for (const name of Object.keys(fields)) this.storedApart.add(placeIn(line, name))
    for (const { lines } of this.known) {
      Object.assign(lines.find(({ uuid }) => uuid === line.uuid) ?? {}, deepCopy(fields))
    }
  }
}
