import { isLive, usualKey, type BillLine } from '../lines'
import { finderIn, linesIn } from './compare'
import { haveSameAmounts } from './figures'
import type { MergeRules } from './mergeLine'

/** How new lines are found in the server's bill, which has given them ids. */
export interface Recognition<Line extends BillLine> extends Pick<MergeRules<Line>, 'innerLines' | 'figures'> {
  /** Tells goods apart, as by their warehouse and batch. */
  keyOf: (line: Line) => string
  /** The server has confirmed the lines. They are found even if others have changed their amounts since. */
  isStored?: boolean
  /** The server's bill is another one than was sent, such as a copy: all of its lines have other ids. */
  isOther?: boolean
}

/**
 * Gives the server's lines the keys (`uuid`) that they have on the screen. Stored lines are known by their ids.
 * A line that was sent without an id is found by its goods and amounts, since others may have added the same
 * goods in another amount.
 */
export function recognise<Line extends BillLine>(
  theirs: readonly Line[],
  mine: readonly Line[],
  sent: readonly Line[],
  { keyOf, innerLines, figures, isOther, isStored }: Recognition<Line>,
): void {
  const known = new Map([...sent, ...mine].flatMap(({ id, uuid }) => (id ? [[id, uuid]] : [])))
  const hasAmountsOf = (line: Line) => (own: Line) => haveSameAmounts(own, line, figures)
  let unknown = theirs.filter(({ id }) => !known.has(id ?? ''))
  let made = sent.filter((line) => isLive(line) && (!line.id || isOther))

  /** Finds each line that was sent at most once. */
  function find(isMeant: (line: Line) => (own: Line) => boolean): void {
    unknown = unknown.filter((line) => {
      const own = made.find((one) => keyOf(one) === keyOf(line) && isMeant(line)(one))
      if (!own) return true
      line.uuid = own.uuid
      made = made.filter((one) => one !== own)
      return false
    })
  }
  find(hasAmountsOf)
  if (isStored || isOther) find(() => () => true)

  const [now, before] = [finderIn(mine), finderIn(sent)]
  for (const line of theirs) {
    line.uuid = known.get(line.id ?? '') ?? line.uuid
    if (!innerLines) continue
    const inner = [line, now(line) ?? {}, before(line) ?? {}].map((version) => linesIn(version, innerLines))
    recognise(inner[0] ?? [], inner[1] ?? [], inner[2] ?? [], { keyOf: usualKey, isOther, isStored })
  }
}
