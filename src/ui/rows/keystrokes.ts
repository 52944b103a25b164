import { toRaw } from 'vue'
import { deepCopy, sameRecord } from '@/core/pure/records'
import { isFocusReturning } from './typingLock'

type Fields = Record<string | symbol, unknown>

/**
 * Runs a change of a record. The function that it returns undoes it, unless something else has changed the same fields
 * since.
 */
function undoable(record: object, change: () => void): () => void {
  const [raw, before] = [toRaw(record) as Fields, deepCopy(toRaw(record)) as Fields]
  change()
  const after = deepCopy(raw)
  const changed = Reflect.ownKeys({ ...before, ...after }).filter(
    (name) => !sameRecord(before[name], after[name]),
  )
  return () => {
    if (!changed.every((name) => sameRecord(after[name], raw[name]))) return
    for (const name of changed) {
      if (name in before) Reflect.set(record, name, before[name])
      else Reflect.deleteProperty(record, name)
    }
  }
}

/**
 * Makes each key start from the record as it was before the user began to type in the field. So the number counts, not
 * the way to it: the 1 and the 4 that 14 passes leave nothing behind.
 */
export function useKeystrokes() {
  let last: { field: string; undo: () => void } | undefined

  return {
    /** Call it when a field gets the focus. A field that gets it back after a refusal goes on from the same record. */
    enter(field: string): void {
      if (last?.field === field && !isFocusReturning()) last = undefined
    },

    /** Runs the change that a key makes. */
    type(record: object, field: string, change: () => void): void {
      if (last?.field === field) last.undo()
      last = { field, undo: undoable(record, change) }
    },
  }
}
