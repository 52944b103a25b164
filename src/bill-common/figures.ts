import { deepCopy, isRecord } from '@/core/pure/records'
import { agree, isContent, isSame, take } from './versions'

/** The figures of a line, which say nothing without one another. Every other field is a group of its own. */
export interface LineFigures<Name extends string = string> {
  /** What there is of the goods. Their unit, and the amount in their second one, are known to belong to it. */
  amounts: readonly Name[]
  /** On what terms, such as prices and rate, and what follows from both, such as moneys. */
  terms?: readonly Name[]
  /** Finds anew what follows, as after an amount was typed. */
  follow?(line: object): void
  /** Whether a money was typed in the line: it is for what there was then. */
  isPaidFor?(line: object): boolean
}

/** The figures of a family that has no moneys, or other ones than the kit knows. */
export const figuresOf =
  <Line extends object>() =>
  (figures: Omit<LineFigures<keyof Line & string>, 'follow'> & { follow?(line: Line): void }): LineFigures =>
    figures

export type Fields = Record<string | symbol, unknown>

export const UNIT = 'unitDTO'
export const SECOND = ['assistUnitAmount', 'additional.assistUnitAmount']
export const namesIn = (...versions: object[]) =>
  [...new Set(versions.flatMap((version) => Object.keys(version)))].filter(isContent)

/** What a line says in its further record counts as its own fields: an amount, a reason. */
export function spread({ additional, ...line }: Fields): Fields {
  if (!isRecord(additional)) return { ...line, additional }
  const inner = Object.entries(additional).map(([name, value]) => [`additional.${name}`, value])
  return { ...line, ...(Object.fromEntries(inner) as Fields) }
}

export function gather<Line>(fields: Fields): Line {
  const line: Fields = {}
  for (const name of Reflect.ownKeys(fields)) {
    const [, inner] = typeof name === 'string' ? name.split('additional.') : []
    if (inner) line.additional = { ...(line.additional as object | undefined), [inner]: fields[name] }
    else if (name !== 'additional' || fields[name] !== undefined) line[name] = fields[name]
  }
  return line as Line
}

/** Some servers write figures as texts. What nobody has counted is not 0. */
export function isSameFigure(one: unknown, other: unknown, slack = 0): boolean {
  if (isSame(one || one === 0 ? one : null, other || other === 0 ? other : null)) return true
  const isTold = [one, other].every((figure) => !isRecord(figure) && (figure ?? '') !== '')
  return isTold && Math.abs(Number(one) - Number(other)) <= slack
}

/** What rounding makes of a figure that follows from others. */
export const ROUNDING = 0.0051

/** Whether the server has stored what was sent. An entry that was chosen from a list may tell more than it keeps. */
export const has = (name: string, theirs: object, sent: object, read: object): boolean =>
  agree(name, sent, theirs, true) || (!agree(name, read, theirs) && agree(name, theirs, sent, true))

/** What the figures of a family are in two versions of a line, spread out. */
export function rulesFor(figures?: LineFigures) {
  const amounts: readonly string[] = [...(figures?.amounts ?? []), UNIT, ...SECOND]
  const terms: readonly string[] = [...(figures?.terms ?? []), 'giftFlag']

  /** A line with the amounts of another version, as if they were typed in it. */
  function typeIn(line: Fields, counted: Fields): Fields {
    const amountsIn = take(
      counted,
      amounts.filter((name) => name in counted || name in line),
    )
    const typed = gather<object>(deepCopy({ ...line, ...amountsIn }))
    figures?.follow?.(typed)
    // The second amount has followed already, or was typed behind the first one.
    return { ...spread(typed as Fields), ...amountsIn }
  }

  /** The fields in which a version was changed since another one. What only follows from its amounts was not. */
  function changesIn(version: Fields, before: Fields): string[] {
    const isCounted = amounts.some((name) => !isSameFigure(version[name], before[name]))
    const expected = isCounted && figures?.follow ? typeIn(before, version) : before
    return namesIn(version, before).filter((name) => {
      const isFigure = amounts.includes(name) || terms.includes(name) || typeof version[name] === 'number'
      if (!isFigure) return !agree(name, version, before)
      const isSettled = isCounted && !amounts.includes(name)
      return (
        !isSameFigure(version[name], before[name]) &&
        !(isSettled && isSameFigure(version[name], expected[name], ROUNDING))
      )
    })
  }

  return { amounts, terms, typeIn, changesIn }
}
