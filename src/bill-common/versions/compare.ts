import { isSame } from '@/core/pure/records'
import type { BillLine } from '../lines'

// A bill is there in several versions: as it was read, as it was sent, as the user and the server have it now.

/** A bill at one moment. Its lines go by the same keys at all moments. */
export interface Content<Header = object, Line = BillLine> {
  /** Empty until the bill has arrived. */
  header: Header
  /** All lines in one list, removed ones included. */
  lines: Line[]
}

export const valueOf = (record: object, name: string) => (record as Partial<Record<string, unknown>>)[name]

/** Key, marks and id are the client's and the server's own. */
export const isContent = (name: string) => !['uuid', 'changeType', 'checked', 'id'].includes(name)

/** Whether two versions of a record have the same in a field; of what a bill names, the second one may tell more. */
export const agree = (name: string, one: object, other: object, tellsMore?: boolean) =>
  isSame(valueOf(one, name), valueOf(other, name), tellsMore)

/**
 * Whether the server keeps what was sent in a field. Of an entry that was chosen from a list it may tell more, or keep
 * less.
 */
export const isKept = (name: string, theirs: object, sent: object, read: object): boolean =>
  agree(name, sent, theirs, true) || (!agree(name, read, theirs) && agree(name, theirs, sent, true))

export const take = (from: object, names: readonly (string | symbol)[]): object =>
  Object.fromEntries(names.map((name) => [name, valueOf(from, name as string)]))

/**
 * Finds a line in another version of the bill. A stored one is known by its id: another line may have taken its place
 * here, under a key of its own.
 */
export function finderIn<Line extends BillLine>(lines: readonly Line[]) {
  const stored = new Map(lines.map((line) => [line.id, line]))
  const byKey = new Map(lines.map((line) => [line.uuid, line]))
  return ({ id, uuid }: BillLine): Line | undefined => (id ? stored.get(id) : undefined) ?? byKey.get(uuid)
}

export const linesIn = (line: object, field: string): BillLine[] =>
  (valueOf(line, field) as BillLine[] | null | undefined) ?? []
