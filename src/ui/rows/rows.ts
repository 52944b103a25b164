import type { Component } from 'vue'
import { isTimeValue, setDate, setDateTime } from '@/core/pure/dates'
import { isSame } from '@/core/pure/records'
import { $qyToast } from '@/ui/messages'
import { pickDate, type Choice, type DateKind } from '../popups/choices'
import { lookUp, type LookupPaging } from '../popups/lookUp'
import { readField, type FieldPlace } from './fieldPlace'

interface RowBase<Rec> {
  label: string
  shown?(record: Rec): boolean
  /** Whether this row alone is read-only. */
  disabled?(record: Rec): boolean
}

/** Shows a value. With `tap` it opens something, and without `text` and `tap` it is a heading. */
export interface ShowRow<Rec> extends RowBase<Rec> {
  kind: 'show'
  /** The field that the row fills in, for filter pages. */
  field?: string
  /** The field's value until something is chosen. */
  start?: unknown
  text?(record: Rec): unknown
  tap?(record: Rec): unknown
  /** In a line editor: a tap first saves the edited line and closes the editor, as "保存" does. */
  takesOver?: boolean
  /** Works in read-only cards too. */
  alwaysOn?: boolean
  /** Hides the arrow, though the row can be tapped. */
  isPlain?(record: Rec): boolean
  /** Whether `text` is only a placeholder. */
  isBlank?(record: Rec): boolean
  /** Clears the value. A cross replaces the arrow while there is one. */
  clear?(record: Rec): unknown
  /** Whether there is a value to clear; by default any text counts. */
  canClear?(record: Rec): boolean
}

interface FieldRowBase<Rec> extends RowBase<Rec> {
  /**
   * Runs after each change of the field, at each keystroke. In a number field each key starts from the record as it was
   * before the typing, so everything that this changes must be in the record.
   */
  change?(record: Rec): unknown
}

interface TextRow<Rec> extends FieldRowBase<Rec> {
  kind: 'text'
  placeholder?: string
  maxlength?: number
  /** The field grows with the text. */
  multiline?: boolean
  /** Accepts rare characters too, as in names. */
  takesAll?: boolean
}

interface NumberRow<Rec> extends FieldRowBase<Rec> {
  kind: 'number'
  /** Whose number of decimals applies; by default that of amounts. */
  decimals?: 'money' | 'amount' | 'none'
  /** 0 by default. It can't be negative, because the field drops a minus sign. */
  min?: number
  /** Rounds the shown value; the record keeps all decimals. */
  rounds?: boolean
  /**
   * Runs when the field loses the focus and, if the number has changed, again before a line editor hands over its
   * line. If it throws a `WrongAmount`, the focus returns to the field named there, and the editor stays open.
   */
  leave?(record: Rec): unknown
}

interface SwitchRow<Rec> extends FieldRowBase<Rec> {
  kind: 'switch'
  /** The values for off and on, if they aren't false and true. */
  values?: readonly [off: unknown, on: unknown]
}

export type FieldRow<Rec> = (TextRow<Rec> | NumberRow<Rec> | SwitchRow<Rec>) & FieldPlace<Rec>

/** Draws a component, which gets the property `disabled` and those of `bind`. */
export interface OwnRow<Rec> extends RowBase<Rec> {
  kind: 'own'
  component: Component
  bind(record: Rec): object
}

/** One row of a header card, a filter page or a line editor. */
export type Row<Rec> = ShowRow<Rec> | FieldRow<Rec> | OwnRow<Rec>

/** Runs `leave` of all numbers that differ from `before`. Fails with the first refusal. */
export async function checkNumbers<Rec extends object>(
  record: Rec,
  before: Rec,
  rows: readonly Row<Rec>[],
): Promise<void> {
  for (const row of rows) {
    if (row.kind !== 'number' || isSame(readField(record, row), readField(before, row))) continue
    await row.leave?.(record)
  }
}

/** One of the tabs of a header card. */
export interface RowTab<Rec> {
  /** Empty if the card has no tabs. */
  name: string
  rows: readonly Row<Rec>[]
}

/** Formats a time of the server to the minute; other values become "". */
export const timeText = (time: unknown): string => (isTimeValue(time) ? setDateTime(time, '时分') : '')
/** Formats the day of a time; other values become "". */
export const dayText = (time: unknown): string => (isTimeValue(time) ? setDate(time) : '')

export const show = <Rec>(label: string, text: (record: Rec) => unknown): ShowRow<Rec> => ({
  kind: 'show',
  label,
  text,
})

/** Makes rows that only users with a right see: `figure('单价', 'seePrice', ({ price }) => price)`. */
export const showIf =
  <Right>(can: (right: Right) => boolean) =>
  <Rec>(label: string, right: Right, text: (record: Rec) => unknown): ShowRow<Rec> => ({
    ...show(label, text),
    shown: () => can(right),
  })

/** A row that looks editable, though there is only one value to choose. */
export const fixed = <Rec>(label: string, text: (record: Rec) => unknown): ShowRow<Rec> => ({
  ...show(label, text),
  tap: () => undefined,
})

/** The fields of a record that hold an entry of a list. */
type ChoiceField<Rec> = {
  [Field in keyof Rec]-?: NonNullable<Rec[Field]> extends Choice ? Field : never
}[keyof Rec] &
  string

export interface LookupRow<Rec, Entry extends Choice> extends RowBase<Rec> {
  field: ChoiceField<Rec>
  title: string
  find(keyword: string | null, record: Rec, paging: LookupPaging): Promise<Entry[]>
  /** Hides the search field, since the list is short. */
  isShort?: boolean
  /** The text while nothing is chosen. */
  placeholder?: string
  /** Lets the user clear the choice, which leaves an empty record. */
  clearable?: boolean
  /** Counts choosing the present entry again as a change. */
  takesAgain?: boolean
  /** Returns a message if the lookup can't be opened yet. */
  refusal?(record: Rec): string | false | undefined
  /** Runs before the field changes. If it fails, nothing changes. `entry` is empty if the user clears the choice. */
  before?(record: Rec, entry: Entry): unknown
  /** Runs after the field has changed, to change others. */
  after?(record: Rec, entry: Entry): unknown
}

/** A row whose value is chosen from a server's list. */
export function lookupRow<Rec extends object, Entry extends Choice = Choice>(
  row: LookupRow<Rec, Entry>,
): ShowRow<Rec> {
  const { label, shown, disabled, field, title, isShort, placeholder, clearable, refusal, before, after } =
    row
  const valueOf = (record: Rec) => record[field] as Choice | null | undefined

  return {
    kind: 'show',
    label,
    field,
    shown,
    disabled,
    text: (record) => valueOf(record)?.name || placeholder,
    isBlank: (record) => !valueOf(record)?.name,
    clear: clearable
      ? async (record) => {
          await before?.(record, {} as Entry)
          Object.assign(record, { [field]: {} })
        }
      : undefined,
    canClear: (record) => Boolean(valueOf(record)?.id),
    async tap(record) {
      const reason = refusal?.(record)
      if (reason) return $qyToast.fail(reason)
      const find = (keyword: string | null, paging: LookupPaging) => row.find(keyword, record, paging)
      const entry = await lookUp({ title, isShort, find })
      if (entry.id === valueOf(record)?.id && !row.takesAgain) return
      await before?.(record, entry)
      Object.assign(record, { [field]: entry })
      after?.(record, entry)
    },
  }
}

export interface DateRow<Rec> extends RowBase<Rec> {
  field: keyof Rec & string
  type?: DateKind
  /** The date at the start if the field is empty; now by default. */
  start?(record: Rec): number | string | null | undefined
  /** Converts the date for the record; milliseconds by default. */
  write?(date: Date): string | number
  /** Whether the date is accepted. If not, the picker stays open, and the function has told why. */
  accepts?(date: Date, record: Rec): boolean
  /** Makes the row look editable, though the date is fixed. */
  isFixed?(record: Rec): boolean
  /** Runs before the field changes. If it fails, nothing changes. */
  before?(record: Rec): unknown
  after?(record: Rec): unknown
}

export function dateRow<Rec extends object>(row: DateRow<Rec>): ShowRow<Rec> {
  const { label, shown, disabled, field, type, accepts, after } = row
  const valueOf = (record: Rec) => record[field] as string | number | null | undefined

  return {
    kind: 'show',
    label,
    field,
    shown,
    disabled,
    text: (record) => timeText(valueOf(record)) || valueOf(record),
    async tap(record) {
      if (row.isFixed?.(record)) return
      const allowed = (picked: Date) => accepts?.(picked, record) ?? true
      const date = await pickDate({ start: valueOf(record) || row.start?.(record), type, accepts: allowed })
      const value = row.write?.(date) ?? date.getTime()
      if (value !== valueOf(record)) await row.before?.(record)
      Object.assign(record, { [field]: value })
      after?.(record)
    },
  }
}
