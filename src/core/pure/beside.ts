import { sameRecord } from './records'

interface Kept {
  says: readonly unknown[]
  value: unknown
}

const kept = Symbol('beside')

/**
 * Attaches a hidden value to a record under a symbol: copies carry it along, requests leave it out. `says`
 * picks the fields that the value depends on; once one of them changes, `read` returns undefined.
 */
export function beside<Value>(name: string, says: (record: object) => readonly unknown[]) {
  const all = (record: object) => (record as { [kept]?: Record<string, Kept> })[kept]

  return {
    read(record: object): Value | undefined {
      const held = all(record)?.[name]
      return held && sameRecord(held.says, says(record)) ? (held.value as Value) : undefined
    },
    write(record: object, value: Value): void {
      Object.assign(record, { [kept]: { ...all(record), [name]: { says: says(record), value } } })
    },
  }
}
