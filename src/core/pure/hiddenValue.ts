interface Hidden {
  /** The plain fields that the value depends on, as they were when it was written. */
  basis: readonly unknown[]
  value: unknown
}

const hidden = Symbol('hidden')

/**
 * Keeps a value in a record under a symbol: requests don't contain it, and copies share it, so never change it in place.
 * `basisOf` returns the fields that the value depends on; once one of them changes, `read` returns undefined.
 */
export function hiddenValue<Value>(name: string, basisOf: (record: object) => readonly unknown[]) {
  const all = (record: object) => (record as { [hidden]?: Record<string, Hidden> })[hidden]

  return {
    read(record: object): Value | undefined {
      const held = all(record)?.[name]
      if (!held) return undefined
      const basis = basisOf(record)
      return held.basis.every((field, index) => field === basis[index]) ? (held.value as Value) : undefined
    },
    write(record: object, value: Value): void {
      Object.assign(record, { [hidden]: { ...all(record), [name]: { basis: basisOf(record), value } } })
    },
  }
}
