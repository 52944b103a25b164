import type { BillLine } from '../lines'
import { agree, take, valueOf } from './compare'
import { isSame } from '@/core/pure/records'
import { gather, rulesOf, spread, UNIT, type Fields, type LineFigures } from './figures'
import { sidesOf, type Versions } from './sides'

/** What a family knows of its lines. */
export interface MergeRules<Line extends BillLine> {
  figures?: LineFigures
  /** The field of a line that holds lines of its own, such as the materials of finished goods. */
  innerLines?: string
  /** Whether the figures of a line hold, such as those of goods that were weighed: others that were typed are lost. */
  fixesFigures?(line: Line): boolean
}

interface MergedLine<Line> {
  line: Line
  /** It holds something that the server doesn't have. */
  isEdited: boolean
  /** The fields that both have changed. The line holds the user's. */
  contested: string[]
  /** The fields that the user has changed in vain. */
  lost: string[]
}

/** The server's version of a line with what the user has changed in it. Its inner lines are the server's. */
export function mergeLine<Line extends BillLine>(
  versions: Versions<Line>,
  { figures, fixesFigures, innerLines = '' }: MergeRules<Line>,
  hasArrived = false,
): MergedLine<Line> {
  const rules = rulesOf(figures)
  const { isAmount, isTerm, isFigure, typeIn } = rules
  function fieldsOf(line: Line): Fields {
    const { [innerLines]: _lines, ...fields } = spread(line)
    return fields
  }
  const mine = fieldsOf(versions.mine)
  const theirs = fieldsOf(versions.theirs)
  const read = fieldsOf(versions.read)
  const sent = versions.sent && fieldsOf(versions.sent)
  const { own: typed, others } = sidesOf({ mine, theirs, read, sent }, rules, hasArrived)

  const isFixed = fixesFigures?.(versions.theirs) && !fixesFigures(versions.read)
  const own = isFixed ? typed.filter((name) => !isFigure(name)) : typed
  // The user may have fixed the figures himself since then.
  const lost = isFixed && !fixesFigures?.(versions.mine) ? typed.filter(isFigure) : []
  if (!own.length) return { line: versions.theirs, isEdited: false, contested: [], lost }

  const [iCount, iPrice] = [own.some(isAmount), own.some(isTerm)]
  const [theyCount, theyPrice] = [others.some(isAmount), others.some(isTerm)]
  /** One side has set prices, and only the other one has counted: its amount is typed into the line with the prices. */
  const isJoined = iCount !== iPrice && (iCount ? theyPrice : theyCount)
  // But a price is for one of its unit, and a typed money for the amount that there was then.
  const isTorn =
    isJoined &&
    (own.includes(UNIT) || others.includes(UNIT) || (iPrice && figures?.isPaidFor?.(versions.mine)))
  const isMine = iPrice || (iCount && (isTorn || !isJoined))
  const [start, further] = isMine ? [mine, theirs] : [theirs, mine]
  const joined = isJoined && !isTorn ? typeIn(start, further) : start
  const followed = Object.keys(joined).filter((name) => !agree(name, joined, start))

  const isOther = (name: string) => !isFigure(name)
  function isContested(name: string): boolean {
    if (isFigure(name)) return isTorn || (isAmount(name) ? iCount : iPrice)
    // Where the server has nothing, there is no work of others.
    return own.includes(name) && !isSame(theirs[name], null)
  }
  return {
    line: gather<Line>({
      ...joined,
      ...take(theirs, others.filter(isOther)),
      ...take(mine, own.filter(isOther)),
      ...take(joined, followed),
      ...(innerLines && { [innerLines]: valueOf(versions.theirs, innerLines) }),
      id: versions.theirs.id,
      changeType: 'edit',
    }),
    isEdited: true,
    contested: others.filter(isContested),
    lost,
  }
}
