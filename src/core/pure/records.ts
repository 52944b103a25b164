/** Returns the name of a value's built-in type: "Object", "Array", "Date", "String"… */
export function toRawType(value: unknown): string {
  return Object.prototype.toString.call(value).slice(8, -1)
}

/** True for plain records; false for lists, null, dates and files. `typeof` is quick, and settles most values. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && toRawType(value) === 'Object'

/** Reads a field by its name, from a record whose type doesn't list it. */
export const valueOf = (record: object, name: string) => (record as Partial<Record<string, unknown>>)[name]

/** Reads a list from a server that may answer an empty record in place of an empty list. */
export const asList = <Entry>(answer: Entry[] | null | undefined): Entry[] =>
  Array.isArray(answer) ? answer : []

/**
 * Removes null entries from lists of records, at every depth. Lists of plain values keep them, since
 * positions may matter there. Changes the data in place, because a report can have 50,000 rows.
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

/** Copies records and lists deeply. Other values, such as dates, are shared, and so are all values under symbols. */
export function deepCopy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(deepCopy) as T
  if (!isRecord(value)) return value
  const copy: Record<string, unknown> = { ...value }
  for (const name in copy) if (typeof copy[name] === 'object') copy[name] = deepCopy(copy[name])
  return copy as T
}

/** Drops null fields, so that defaults apply to them. */
export const withoutNulls = <Fields extends object>(record: Fields): Fields =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value !== null)) as Fields

/** Assigns the fields that are not undefined. */
export function assignKnown(record: object, fields: Record<string, unknown>): void {
  const known = Object.entries(fields).filter(([, value]) => value !== undefined)
  Object.assign(record, Object.fromEntries(known))
}

/** Replaces a record's content in place, so that existing references see the new content. */
export function takeContent(record: object, content: object): void {
  for (const name of Reflect.ownKeys(record)) {
    if (!(name in content)) Reflect.deleteProperty(record, name)
  }
  Object.assign(record, content)
}

/**
 * Compares files by name and size: files have no own fields, and some phones give the same file a new date.
 */
const isSameFile = (one: File, other: File): boolean => one.name === other.name && one.size === other.size

/** Compares deeply. Key order doesn't matter; 1 and "1" differ. */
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

const isEmpty = (value: unknown): boolean =>
  typeof value === 'object' && value !== null ? !Object.keys(value).length : (value ?? '') === ''

/**
 * Compares two values of a field deeply. 5 and "5" are equal, since typed numbers are text, and so are all empty values.
 * With `tellsMore`, a record such as a supplier may have further fields in `other`.
 */
export function isSame(one: unknown, other: unknown, tellsMore = false): boolean {
  if (isEmpty(one) || isEmpty(other)) return isEmpty(one) && isEmpty(other)
  if (Array.isArray(one) && Array.isArray(other)) {
    return one.length === other.length && one.every((entry, place) => isSame(entry, other[place], tellsMore))
  }
  if (isRecord(one) && isRecord(other)) {
    const names = Object.keys(tellsMore && !isEmpty(one.id) ? one : { ...one, ...other })
    return names.every((name) => isSame(one[name], other[name], tellsMore))
  }
  const isFigure = typeof one === 'number' || typeof other === 'number'
  return isFigure ? Number(one) === Number(other) : one === other
}
