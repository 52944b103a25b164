import { hiddenValue } from '@/core/pure/hiddenValue'
import { deepCopy, isRecord, isSame, valueOf } from '@/core/pure/records'
import { agree, isContent, pick } from './compare'

/**
 * The figures of a family's lines, in two groups. The fields of a group are merged together, since they make
 * sense only together. Every other field is merged by itself.
 */
export interface LineFigures<Name extends string = string> {
  /**
   * The amounts. The unit and the amount in the goods' second unit belong to them too, and have the same names
   * in all families.
   */
  amounts: readonly Name[]
  /**
   * Prices and rate, and the moneys that follow from them and the amount. The gift mark belongs to them too.
   */
  terms?: readonly Name[]
  /** The name of the terms in messages; "价格" by default. */
  termsName?: string
  /** Computes the fields that follow from the amounts, as after an amount was typed. */
  follow?(line: object): void
  /** Returns the price or money that the user has typed. A money is only right for the amount that the line had then. */
  typedIn?(line: object): { field: string; isMoney: boolean } | undefined
}

/**
 * Checks the names of `figures` against the fields of a line. For lines without one of the kit's money helpers,
 * such as counts.
 */
export const figuresOf =
  <Line extends object>() =>
  (figures: Omit<LineFigures<keyof Line & string>, 'follow'> & { follow?(line: Line): void }): LineFigures =>
    figures

/**
 * The fields of a line, those of its record `additional` among them as "additional.…". So each of them is
 * merged by itself.
 */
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

/** Set on lines that the user has counted from 0: the amount is his, even where the line had the same before. */
export const recounted = hiddenValue<boolean>('recounted', () => [])

/** The difference that rounding may make in a computed figure. */
export const ROUNDING = 0.0051

const isEmpty = (figure: unknown) => figure === undefined || figure === null || figure === ''

/** Compares figures, which some servers send as texts. An empty one isn't 0: nobody has counted these goods. */
export function isSameFigure(one: unknown, other: unknown, slack = 0): boolean {
  if (isEmpty(one) || isEmpty(other)) return isEmpty(one) && isEmpty(other)
  return isSame(one, other) || Math.abs(Number(one) - Number(other)) <= slack
}

/** Whether a new line has the amounts of a stored one, in which the server may have filled in some. */
export const haveSameAmounts = (one: object, other: object, figures?: LineFigures): boolean =>
  (figures?.amounts ?? []).every((name) =>
    isSameFigure(valueOf(one, name) || 0, valueOf(other, name) || 0, ROUNDING),
  )

/** Returns the tests and comparisons for a family's lines, as `spread` gives them. */
export function rulesOf(figures?: LineFigures) {
  const amounts: readonly string[] = [...(figures?.amounts ?? []), UNIT, ...SECOND_AMOUNTS]
  const terms: readonly string[] = [...(figures?.terms ?? []), 'giftFlag']
  const isAmount = (name: string) => amounts.includes(name)
  const isTerm = (name: string) => terms.includes(name)
  const isFigure = (name: string) => isAmount(name) || isTerm(name)

  /** Returns `line` with the amounts of `counted`, as if they had been typed in it. */
  function typeIn(line: Fields, counted: Fields): Fields {
    const names = amounts.filter((name) => name in counted || name in line)
    const typed = gather(deepCopy({ ...line, ...pick(counted, names) }))
    figures?.follow?.(typed)
    // `follow` has computed the second amount, but the user may have typed another one.
    return { ...spread(typed), ...pick(counted, names) }
  }

  /**
   * Returns the fields that were changed since an earlier version, without those that only follow from the
   * amounts.
   */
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

  /** Returns the amount that the user has counted since `read`, also if it is the one that the line had. */
  const countedSince = (read: Fields, mine: Fields): string[] =>
    recounted.read(mine) && !recounted.read(read) ? amounts.slice(0, 1) : []

  return { isAmount, isTerm, isFigure, typeIn, changes, countedSince }
}
export type LineRules = ReturnType<typeof rulesOf>
