import { deepCopy, isRecord, isSame } from '@/core/pure/records'
import { agree, isContent, take } from './compare'

/**
 * The figures of a family's lines. They are changed in two groups, each of which says nothing when it is torn apart.
 * Every field that isn't named here stands for itself.
 */
export interface LineFigures<Name extends string = string> {
  /** How much there is. The unit and the amount in the goods' second unit have the same names everywhere. */
  amounts: readonly Name[]
  /** On what terms: prices and rate, and the moneys that follow from them and from the amount. */
  terms?: readonly Name[]
  /** Finds anew what follows from the amounts, as after one was typed. */
  follow?(line: object): void
  /** Whether a money was typed in the line. It is for the amount that there was then. */
  isPaidFor?(line: object): boolean
}

/** For lines whose moneys the kit's money helpers don't know, such as counts. */
export const figuresOf =
  <Line extends object>() =>
  (figures: Omit<LineFigures<keyof Line & string>, 'follow'> & { follow?(line: Line): void }): LineFigures =>
    figures

/** A line whose further record is spread out: the fields in there are changed one by one, too. */
export type Fields = Record<string | symbol, unknown>

const FURTHER = 'additional.'

export function spread(record: object): Fields {
  const { additional, ...line } = record as Fields
  if (!isRecord(additional)) return { ...line, additional }
  const inner = Object.entries(additional).map(([name, value]) => [FURTHER + name, value])
  return { ...line, ...(Object.fromEntries(inner) as Fields) }
}

export function gather<Line extends object>(fields: Fields): Line {
  const line: Fields = {}
  for (const name of Reflect.ownKeys(fields)) {
    const isInner = typeof name === 'string' && name.startsWith(FURTHER)
    if (isInner) {
      const inner = { [name.slice(FURTHER.length)]: fields[name] }
      line.additional = { ...(line.additional as object | undefined), ...inner }
    } else if (name !== 'additional' || fields[name] !== undefined) line[name] = fields[name]
  }
  return line as Line
}

export const UNIT = 'unitDTO'
export const SECOND_AMOUNTS = ['assistUnitAmount', `${FURTHER}assistUnitAmount`]

/** By how much rounding may change a figure that follows from others. */
export const ROUNDING = 0.0051

const isEmpty = (figure: unknown) => figure === undefined || figure === null || figure === ''

/** Some servers write figures as texts. Goods that nobody has counted are not 0. */
export function isSameFigure(one: unknown, other: unknown, slack = 0): boolean {
  if (isEmpty(one) || isEmpty(other)) return isEmpty(one) && isEmpty(other)
  return isSame(one, other) || Math.abs(Number(one) - Number(other)) <= slack
}

/** What can be said of a family's lines, spread out. */
export function rulesOf(figures?: LineFigures) {
  const amounts: readonly string[] = [...(figures?.amounts ?? []), UNIT, ...SECOND_AMOUNTS]
  const terms: readonly string[] = [...(figures?.terms ?? []), 'giftFlag']
  const isAmount = (name: string) => amounts.includes(name)
  const isTerm = (name: string) => terms.includes(name)
  const isFigure = (name: string) => isAmount(name) || isTerm(name)

  /** A line with the amounts of another version, as if they were typed in it. */
  function typeIn(line: Fields, counted: Fields): Fields {
    const names = amounts.filter((name) => name in counted || name in line)
    const typed = gather(deepCopy({ ...line, ...take(counted, names) }))
    figures?.follow?.(typed)
    // The second amount has followed the first one, but may have been typed behind it.
    return { ...spread(typed), ...take(counted, names) }
  }

  /** The fields that somebody has changed since an earlier version. What follows from the amounts was not. */
  function changes(now: Fields, since: Fields): string[] {
    const isCounted = amounts.some((name) => !isSameFigure(now[name], since[name]))
    const expected = isCounted && figures?.follow ? typeIn(since, now) : since
    return [...new Set([...Object.keys(now), ...Object.keys(since)])].filter((name) => {
      if (!isContent(name)) return false
      if (!isFigure(name) && typeof now[name] !== 'number') return !agree(name, now, since)
      const hasFollowed = !isAmount(name) && expected !== since
      return (
        !isSameFigure(now[name], since[name]) &&
        !(hasFollowed && isSameFigure(now[name], expected[name], ROUNDING))
      )
    })
  }

  return { isAmount, isTerm, isFigure, typeIn, changes }
}
export type LineRules = ReturnType<typeof rulesOf>
