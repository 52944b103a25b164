/** A stored picture with the server's fields, or one that was added here and is not stored yet. */
export interface Photo {
  /** An address; of a new picture its content, as a data address. */
  imagUrl: string
  type?: 'add'
  /** The file that the user picked. */
  file?: File
}

/** What a save has to do: the pictures that were added, and the addresses of the stored ones that are gone. */
export function photoChanges(stored: readonly Photo[] | null | undefined, now: readonly Photo[]) {
  const kept = new Set(now.map(({ imagUrl }) => imagUrl))
  return {
    added: now.filter(({ type }) => type === 'add'),
    removed: (stored ?? []).map(({ imagUrl }) => imagUrl).filter((address) => !kept.has(address)),
  }
}
