import { agree, isKept, take } from './compare'
import { isSameFigure, ROUNDING, type Fields, type LineRules } from './figures'

/** The versions that both sides have started from. */
export interface Before<Version> {
  /** The server's, as it was read. */
  read: Version
  /** What was sent since, by a request without an answer: it may have arrived. */
  sent?: Version
}

/** The versions of a line, or of a header. */
export interface Versions<Version> extends Before<Version> {
  mine: Version
  theirs: Version
}

/**
 * The fields that were changed in a request without an answer, as far as the server has them. Figures of a group arrive
 * together: others may have typed one of them, too.
 */
export function arrivedOf(
  { theirs, read, sent = read }: Omit<Versions<Fields>, 'mine'>,
  { changes, isAmount, isTerm }: LineRules,
): string[] {
  const changed = changes(sent, read)
  const isThere = (name: string) =>
    isKept(name, theirs, sent, read) || isSameFigure(theirs[name], sent[name], ROUNDING)
  const torn = [isAmount, isTerm].filter((isOne) => !changed.filter(isOne).every(isThere))
  return changed.filter((name) => isThere(name) && !torn.some((isOne) => isOne(name)))
}

/** Each group of fields as it was read, or as it was sent where the server has it. */
function startOf(versions: Omit<Versions<Fields>, 'mine'>, rules: LineRules): Fields {
  const { read, sent } = versions
  if (!sent) return read
  const { isAmount, isTerm, typeIn, changes } = rules
  const arrived = arrivedOf(versions, rules)
  const isCounted = arrived.some(isAmount)
  // Moneys that followed an amount have come along with it.
  const isPriced = arrived.some(isTerm) || (isCounted && !changes(sent, read).some(isTerm))
  const isTaken = (name: string) => (isCounted && isAmount(name)) || (isPriced && isTerm(name))
  const start = isCounted && !isPriced ? typeIn(read, sent) : read
  return { ...start, ...take(sent, [...arrived, ...Object.keys(sent).filter(isTaken)]) }
}

/** The fields that others have changed. */
export const changedByOthers = (versions: Omit<Versions<Fields>, 'mine'>, rules: LineRules): string[] =>
  rules.changes(versions.theirs, startOf(versions, rules))

/**
 * The fields in which the user (`own`) and the `others` have changed something that the other side doesn't have.
 * `hasArrived`: the server has some of the request without an answer.
 */
export function sidesOf(
  versions: Versions<Fields>,
  rules: LineRules,
  hasArrived = false,
): { own: string[]; others: string[] } {
  const { mine, theirs, read, sent } = versions
  const { changes, isAmount, isTerm, isFigure } = rules
  const changed = { mine: changes(mine, startOf(versions, rules)), theirs: changedByOthers(versions, rules) }
  const differs = (name: string) =>
    !isKept(name, theirs, mine, read) && !isSameFigure(mine[name], theirs[name])
  // 4 bags and 1 bag differ, though both sides have chosen the bags.
  const different = [...changed.mine, ...changed.theirs].filter(differs)
  const groups = [isAmount, isTerm].filter((isOne) => different.some(isOne))
  const isOpen = (name: string) => different.includes(name) || groups.some((isOne) => isOne(name))
  const own = changed.mine.filter(isOpen)
  const others = changed.theirs.filter(isOpen)
  // A field that is as it was read has not arrived, or others have put it back: where they have been at work, nobody knows.
  const isDoubtful = sent && (hasArrived || others.some(isFigure))
  // Other figures than the family's are counted by the server.
  const isTyped = (name: string) => isFigure(name) || Number.isNaN(Number(theirs[name]))
  const isPutBack = (name: string) => own.includes(name) && isTyped(name) && agree(name, theirs, read)
  const putBack = isDoubtful ? changes(sent, read).filter(isPutBack) : []
  return { own, others: [...others, ...putBack] }
}
