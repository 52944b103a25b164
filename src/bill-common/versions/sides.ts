import { agree, isKept, pick } from './compare'
import { isSameFigure, ROUNDING, UNIT, type Fields, type LineRules } from './figures'

/** The versions that the user and the others have started from. */
export interface Before<Version> {
  /** The server's version when it was last read. */
  read: Version
  /** The version in a request without an answer: the server may have stored it, whole or in part. */
  sent?: Version
}

/** The versions of a line, or of a header. */
export interface Versions<Version> extends Before<Version> {
  mine: Version
  theirs: Version
}

/**
 * Returns the fields that a request without an answer has changed on the server. A group of figures has arrived whole or
 * not at all: if only some of its fields are there, others have typed them.
 */
export function arrivedFields(
  { theirs, read, sent = read }: Omit<Versions<Fields>, 'mine'>,
  { changes, isAmount, isTerm }: LineRules,
): string[] {
  const changed = changes(sent, read)
  // The server may round what it stores. But if it has all that was read, nothing has arrived, however close the figures are.
  const slack = changed.every((name) => isSameFigure(theirs[name], read[name])) ? 0 : ROUNDING
  const isThere = (name: string) =>
    isKept(name, theirs, sent, read) || isSameFigure(theirs[name], sent[name], slack)
  // An amount says nothing without its unit, even if only one of them was changed.
  const areAmountsThere = [...changed, ...Object.keys(sent)].filter(isAmount).every(isThere)
  const areTermsThere = changed.filter(isTerm).every(isThere)
  return changed.filter((name) => {
    if (isAmount(name)) return areAmountsThere
    return isTerm(name) ? areTermsThere : isThere(name)
  })
}

/**
 * Returns the common base of both sides: the version that was read, with what has arrived of the one that was sent. So
 * nobody takes the user's own work for a colleague's.
 *
 * An example: 2 kg were read, and 5 kg sent without an answer. If the server has 5 kg now, these are the base, and others
 * have changed nothing. If it has 3 kg, the base is 2 kg, and others have typed the 3.
 */
export function baseOf(versions: Omit<Versions<Fields>, 'mine'>, rules: LineRules): Fields {
  const { read, sent } = versions
  if (!sent) return read
  const { isAmount, isTerm, typeIn, changes } = rules
  const arrived = arrivedFields(versions, rules)
  const haveAmounts = arrived.some(isAmount)
  // Moneys that followed from an amount have arrived with it.
  const haveTerms = arrived.some(isTerm) || (haveAmounts && !changes(sent, read).some(isTerm))
  const hasArrived = (name: string) =>
    arrived.includes(name) || (haveAmounts && isAmount(name)) || (haveTerms && isTerm(name))
  const names = Object.keys({ ...read, ...sent }).filter(hasArrived)
  return { ...(haveAmounts ? typeIn(read, sent) : read), ...pick(sent, names) }
}

/** Returns the fields that others have changed. */
export const changedByOthers = (versions: Omit<Versions<Fields>, 'mine'>, rules: LineRules): string[] =>
  rules.changes(versions.theirs, baseOf(versions, rules))

/**
 * Returns the fields that the user (`own`) and the `others` have changed, without those on which both agree by now.
 * `hasArrived`: the server has stored some of the request without an answer.
 *
 * An example: 2 kg at 10 were read. The user types 5 kg, which cost 50, and others type the price 12, which makes 24.
 * Then `own` has only the amount, since the 50 follow from it, and `others` has price and money.
 */
export function changedByEach(
  versions: Versions<Fields>,
  rules: LineRules,
  hasArrived = false,
): { own: string[]; others: string[] } {
  const { mine, theirs, read, sent } = versions
  const { changes, countedSince, isAmount, isTerm, isFigure } = rules
  // Counts conflict with another amount or unit, but not with figures that the server has rounded or filled in.
  const isOther = (name: string) =>
    !isSameFigure(mine[name], theirs[name], ROUNDING) && !isKept(name, theirs, mine, read)
  const counted = countedSince(read, mine).filter((name) => isOther(name) || isOther(UNIT))
  const changedByUser = [...changes(mine, baseOf(versions, rules)), ...counted]
  const changedByThem = changedByOthers(versions, rules)
  const differing = [...changedByUser, ...changedByThem].filter(
    (name) => !isKept(name, theirs, mine, read) && !isSameFigure(mine[name], theirs[name]),
  )
  // 4 bags and 1 bag differ as a group, though both sides have chosen the bags.
  const isOpen = (name: string) =>
    differing.includes(name) ||
    [isAmount, isTerm].some((isInGroup) => isInGroup(name) && differing.some(isInGroup))
  const own = changedByUser.filter(isOpen)
  const others = changedByThem.filter(isOpen)

  // A field that was sent, and is as it was read, has usually not arrived. But others may have put it back, from the 5 kg
  // that were sent to the 2 kg that were read. Such a change counts where the request has arrived in part,
  // or others have changed figures of the line.
  if (!sent || !(hasArrived || others.some(isFigure))) return { own, others }
  // Numbers that aren't figures of the family are computed by the server.
  const isTyped = (name: string) => isFigure(name) || Number.isNaN(Number(theirs[name]))
  // The server's rounding can put a figure back, too.
  const isRounded = (name: string) => isSameFigure(theirs[name], sent[name], ROUNDING)
  const isPutBack = (name: string) =>
    own.includes(name) && isTyped(name) && agree(name, theirs, read) && !isRounded(name)
  return { own, others: [...others, ...changes(sent, read).filter(isPutBack)] }
}
