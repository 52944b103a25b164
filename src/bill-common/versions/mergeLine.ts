import type { BillLine } from '../lines'
import { agree, pick, PHOTOS } from './compare'
import { isSame } from '@/core/pure/records'
import { gather, recounted, rulesOf, spread, UNIT, type Fields, type LineFigures } from './figures'
import { changedByEach, type Versions } from './sides'

/** The facts about a family's lines that merging needs. */
export interface MergeRules<Line extends BillLine> {
  figures?: LineFigures
  /** The field of a line that holds lines of its own, such as the materials of finished goods. */
  innerLines?: string
  /** Whether the figures of a line are final, such as those of weighed goods. What the user has typed then gets lost. */
  fixesFigures?(line: Line): boolean
}

interface MergedLine<Line> {
  line: Line
  /** The line has changes that the server doesn't have. */
  isEdited: boolean
  /** The fields that both sides have changed. The line has the user's values. */
  contested: string[]
  /** The fields in which the user's changes can't be stored any more. */
  lost: string[]
}

/** Returns the server's version of a line with the user's changes. Its inner lines and photos are the server's. */
export function mergeLine<Line extends BillLine>(
  versions: Versions<Line>,
  { figures, fixesFigures, innerLines = '' }: MergeRules<Line>,
  hasArrived = false,
): MergedLine<Line> {
  const rules = rulesOf(figures)
  const { isAmount, isTerm, isFigure, typeIn, countedSince } = rules
  function fieldsOf(line: Line): Fields {
    const { [innerLines]: _lines, [PHOTOS]: _photos, ...fields } = spread(line)
    return fields
  }
  const mine = fieldsOf(versions.mine)
  const theirs = fieldsOf(versions.theirs)
  const read = fieldsOf(versions.read)
  const sent = versions.sent && fieldsOf(versions.sent)
  const { own: changed, others } = changedByEach({ mine, theirs, read, sent }, rules, hasArrived)

  const isFixed = fixesFigures?.(versions.theirs) && !fixesFigures(versions.read)
  const own = isFixed ? changed.filter((name) => !isFigure(name)) : changed
  // If the user's own line is fixed too, the user has done that, and loses nothing.
  const lost = isFixed && !fixesFigures?.(versions.mine) ? changed.filter(isFigure) : []
  if (!own.length) return { line: versions.theirs, isEdited: false, contested: [], lost }

  const [myAmounts, myTerms] = [own.some(isAmount), own.some(isTerm)]
  const [theirAmounts, theirTerms] = [others.some(isAmount), others.some(isTerm)]
  /** The user has changed only amounts, and others terms, or the reverse: 5 kg here, and the price 12 there. */
  const isDivided = myAmounts !== myTerms && (myAmounts ? theirTerms : theirAmounts)
  /**
   * The two changes don't fit, so the user decides: the price of a kilogram is wrong for the bags that the other side has
   * chosen, and a money that was typed for 5 kg is wrong for 6 kg.
   */
  const isMismatch =
    isDivided &&
    (own.includes(UNIT) || others.includes(UNIT) || (myTerms && figures?.typedIn?.(versions.mine)?.isMoney))
  const areJoined = isDivided && !isMismatch
  // To join them, the new amount is typed into the line of the side that has the new terms: 5 kg at 12 make 60.
  // Otherwise the line has the figures of the user, if he has changed any. All that follows from them comes along.
  const startsFromMine = areJoined ? myTerms : myAmounts || myTerms
  const [start, other] = startsFromMine ? [mine, theirs] : [theirs, mine]
  const joined = areJoined ? typeIn(start, other) : start
  // The count is still the user's if the save ends here because of others.
  if (countedSince(read, mine).length) recounted.write(joined, true)
  const followed = Object.keys(joined).filter((name) => !agree(name, joined, start))

  const isNoFigure = (name: string) => !isFigure(name)
  function isContested(name: string): boolean {
    if (isFigure(name)) return isMismatch || (isAmount(name) ? myAmounts : myTerms)
    // An empty field on the server is nobody's work.
    return own.includes(name) && !isSame(theirs[name], null)
  }
  return {
    line: gather<Line>({
      ...joined,
      ...pick(theirs, others.filter(isNoFigure)),
      ...pick(mine, own.filter(isNoFigure)),
      ...pick(joined, followed),
      ...pick(
        versions.theirs,
        [innerLines, PHOTOS].filter((name) => name in versions.theirs),
      ),
      id: versions.theirs.id,
      changeType: 'edit',
    }),
    isEdited: true,
    contested: others.filter(isContested),
    lost,
  }
}
