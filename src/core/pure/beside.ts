import { sameRecord } from './records'

interface Kept {
  says: readonly unknown[]
  value: unknown
}

const kept = Symbol('beside')

/**
 * Something that stands beside a record: it goes along with copies, and is never sent. It holds as long as the
 * record says what it said when it was written, so that whoever changes that has nothing else to look after.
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
