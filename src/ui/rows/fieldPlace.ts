/** The place of a value: a field of the record, or of a record inside it (`holder`). */
export type FieldPlace<Rec> =
  | { field: keyof Rec & string; holder?: undefined; addHolder?: undefined }
  | {
      field: string
      holder(record: Rec): object | null | undefined
      /** Adds the inner record before the first write, if it may be missing. */
      addHolder?(record: Rec): void
    }

const holderOf = <Rec extends object>(record: Rec, { holder }: FieldPlace<Rec>) =>
  ((holder ? holder(record) : record) ?? {}) as Record<string, unknown>

export const readField = <Rec extends object>(record: Rec, place: FieldPlace<Rec>): unknown =>
  holderOf(record, place)[place.field]

export function writeField<Rec extends object>(record: Rec, place: FieldPlace<Rec>, value: unknown): void {
  if (place.addHolder && !place.holder(record)) place.addHolder(record)
  holderOf(record, place)[place.field] = value
}
