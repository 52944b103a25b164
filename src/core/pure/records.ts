/** The name of a value's built-in type: "Object", "Array", "Date", "String"… */
export function toRawType(value: unknown): string {
  return Object.prototype.toString.call(value).slice(8, -1)
}

/** Named fields: neither a list nor null, a date or a file. */
export const isRecord = (value: unknown): value is Record<string, unknown> => toRawType(value) === 'Object'

/** A list that a server has answered by itself: where it is empty, the answer may be an empty record. */
export const asList = <Entry>(answer: Entry[] | null | undefined): Entry[] =>
  Array.isArray(answer) ? answer : []

/**
 * Takes the gaps out of lists of records, all the way down. Among plain values a gap stays, for its place may count.
 * Changes the data itself, field by field: a report has 50,000 rows.
 */
export function closeGaps(data: unknown): void {
  if (typeof data !== 'object' || data === null) return
  if (!Array.isArray(data)) {
    const record = data as Record<string, unknown>
    for (const name in record) if (typeof record[name] === 'object') closeGaps(record[name])
    return
  }
  if (data.includes(null) && data.every((entry) => typeof entry === 'object')) {
    let kept = 0
    for (const entry of data) if (entry !== null) data[kept++] = entry
    data.length = kept
  }
  data.forEach(closeGaps)
}

/**
 * Copies records and lists all the way down, with what stands beside their fields under a symbol. Every
 * other value, dates included, stays the same value.
 */
export function deepCopy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(deepCopy) as T
  if (!isRecord(value)) return value
  const keys = Reflect.ownKeys(value) as string[]
  return Object.fromEntries(keys.map((key) => [key, deepCopy(value[key])])) as T
}

/** Null says the same as a field left out, so that defaults hold. */
export const withoutNulls = <Fields extends object>(record: Fields): Fields =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== null)) as Fields

/** Sets the fields that have a value and leaves the others as they stand. */
export function assignKnown(record: object, fields: Record<string, unknown>): void {
  const known = Object.entries(fields).filter(([, value]) => value !== undefined)
  Object.assign(record, Object.fromEntries(known))
}

/** Gives a record the content of another one. Whoever holds it goes on with that. */
export function takeContent(record: object, content: object): void {
  for (const name of Reflect.ownKeys(record)) {
    if (!(name in content)) Reflect.deleteProperty(record, name)
  }
  Object.assign(record, content)
}

/** A file that was chosen twice comes as two, neither of which has fields of its own; phones may give it a new date. */
const isSameFile = (one: File, other: File): boolean => one.name === other.name && one.size === other.size

/** Deep equality by keys: their order does not matter, and 1 differs from "1". */
export function sameRecord(snapshot: unknown, current: unknown): boolean {
  if (typeof current !== 'object' || current === null) return snapshot === current
  if (typeof snapshot !== 'object' || snapshot === null) return false
  if (current instanceof File) return snapshot instanceof File && isSameFile(snapshot, current)
  const before = snapshot as Record<string, unknown>
  const fields = Object.entries(current)
  return (
    Object.keys(before).length === fields.length &&
    fields.every(([key, field]) => sameRecord(before[key], field))
  )
}

/** Keeps a snapshot of the data and tells whether the data still equals it. */
export function qyDataVerification(data?: unknown) {
  return {
    origin: deepCopy(data),
    resetData(current: unknown): void {
      this.origin = deepCopy(current)
    },
    checkData(current: unknown): boolean {
      return sameRecord(this.origin, current)
    },
  }
}
