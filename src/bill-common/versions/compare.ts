import { isSame, valueOf } from '@/core/pure/records'
import type { BillLine } from '../lines'

/** A version of a bill. Lines have the same keys in all versions. */
export interface Content<Header = object, Line = BillLine> {
  /** Empty until the bill has arrived. */
  header: Header
  /** All lines in one list, removed ones included. */
  lines: Line[]
}

/** Whether a field belongs to the content: keys, marks and ids don't. */
export const isContent = (name: string) => !['uuid', 'changeType', 'checked', 'id'].includes(name)

/** The photos of a line. They are stored at once, so the server's are right, and a new one is nobody's edit. */
export const PHOTOS = 'images'

/**
 * Whether two versions of a record have the same value in a field. `tellsMore`: `other` may know more fields of
 * the entry that it names.
 */
export const agree = (name: string, one: object, other: object, tellsMore?: boolean) =>
  isSame(valueOf(one, name), valueOf(other, name), tellsMore)

/**
 * Whether the server has the value that was sent. It may know more, or fewer, fields of an entry that was
 * chosen from a list.
 */
export const isKept = (name: string, theirs: object, sent: object, read: object): boolean =>
  agree(name, sent, theirs, true) || (!agree(name, read, theirs) && agree(name, theirs, sent, true))

export const pick = (from: object, names: readonly (string | symbol)[]): object =>
  Object.fromEntries(names.map((name) => [name, valueOf(from, name as string)]))

/**
 * Returns a function that finds a line in another version of the bill: by its id, or by its key if it has none
 * there. The id comes first, since a removed line and its replacement have different keys.
 */
export function finderIn<Line extends BillLine>(lines: readonly Line[]) {
  const stored = new Map(lines.map((line) => [line.id, line]))
  const byKey = new Map(lines.map((line) => [line.uuid, line]))
  return ({ id, uuid }: BillLine): Line | undefined => (id ? stored.get(id) : undefined) ?? byKey.get(uuid)
}

export const linesIn = (line: object, field: string): BillLine[] =>
  (valueOf(line, field) as BillLine[] | null | undefined) ?? []
