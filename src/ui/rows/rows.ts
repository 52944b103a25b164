import type { Component } from 'vue'
import { isTimeValue, setDate, setDateTime } from '@/core/pure/dates'
import { $qyToast } from '@/ui/messages'
import { pickDate, type Choice, type DateKind } from '../popups/choices'
import { lookUp, type LookupPaging } from '../popups/lookUp'
import type { FieldPlace } from './fieldPlace'

interface RowBase<Rec> {
  label: string
  shown?(record: Rec): boolean
  /** Off although the rows around it are on. */
  disabled?(record: Rec): boolean
}

/** Shows a value; with `tap` it leads somewhere. With neither it is a heading of the rows below. */
export interface ShowRow<Rec> extends RowBase<Rec> {
  kind: 'show'
  /** The field that the row fills. */
  field?: string
  /** What it holds until something is chosen. */
  start?: unknown
  text?(record: Rec): unknown
  tap?(record: Rec): unknown
  /** In a line editor: a tap takes the edited line over first, as "保存" does, and leaves the editor. */
  takesOver?: boolean
  /** Answers a tap on read-only rows too. */
  alwaysOn?: boolean
  /** Answers taps without an arrow that invites to them. */
  isPlain?(record: Rec): boolean
  /** The text only says that there is no value. */
  isBlank?(record: Rec): boolean
  /** A cross instead of the arrow, while there is something to clear. */
  clear?(record: Rec): unknown
  /** Tells whether there is; without it any text counts. */
  canClear?(record: Rec): boolean
}

interface FieldRowBase<Rec> extends RowBase<Rec> {
  /** After each change of the field, keystroke by keystroke. */
  change?(record: Rec): unknown
}

interface TextRow<Rec> extends FieldRowBase<Rec> {
  kind: 'text'
  placeholder?: string
  maxlength?: number
  /** The field grows with the text. */
  multiline?: boolean
  /** Takes rare characters too, such as those of names. */
  takesAll?: boolean
}

interface NumberRow<Rec> extends FieldRowBase<Rec> {
  kind: 'number'
  /** Which number of decimals holds; that of amounts without it. */
  decimals?: 'money' | 'amount' | 'none'
  /** 0 without it. */
  min?: number
  /** The record holds more decimals than are shown. */
  rounds?: boolean
  /** Runs when the field loses the focus. A `WrongAmount` names the field to which it then goes back. */
  leave?(record: Rec): unknown
}

interface SwitchRow<Rec> extends FieldRowBase<Rec> {
  kind: 'switch'
  /** What the record holds when the switch is off and on, where that is no boolean. */
  values?: readonly [off: unknown, on: unknown]
}

export type FieldRow<Rec> = (TextRow<Rec> | NumberRow<Rec> | SwitchRow<Rec>) & FieldPlace<Rec>

/** Drawn by a component of its own, which gets the property `disabled` besides those of `bind`. */
export interface OwnRow<Rec> extends RowBase<Rec> {
  kind: 'own'
  component: Component
  bind(record: Rec): object
}

/** One row of a header card, a filter page or a line editor. */
export type Row<Rec> = ShowRow<Rec> | FieldRow<Rec> | OwnRow<Rec>

/** One of the tabs of a header card. */
export interface RowTab<Rec> {
  /** Empty where the card has no tabs, but only rows. */
  name: string
  rows: readonly Row<Rec>[]
}

/** A time of the server, to the minute; anything that is no time shows nothing. */
export const timeText = (time: unknown): string => (isTimeValue(time) ? setDateTime(time, '时分') : '')
/** The same for its day alone. */
export const dayText = (time: unknown): string => (isTimeValue(time) ? setDate(time) : '')

export const show = <Rec>(label: string, text: (record: Rec) => unknown): ShowRow<Rec> => ({
  kind: 'show',
  label,
  text,
})

/** Makes rows for users who hold a function: `figure('单价', 'seePrice', ({ price }) => price)`. */
export const showIf =
  <Right>(can: (right: Right) => boolean) =>
  <Rec>(label: string, right: Right, text: (record: Rec) => unknown): ShowRow<Rec> => ({
    ...show(label, text),
    shown: () => can(right),
  })

/** Looks like the rows that can be changed around it, though there is nothing else to choose. */
export const fixed = <Rec>(label: string, text: (record: Rec) => unknown): ShowRow<Rec> => ({
  ...show(label, text),
  tap: () => undefined,
})

/** The fields of a record that hold something chosen from a list. */
type ChoiceField<Rec> = {
  [Field in keyof Rec]-?: NonNullable<Rec[Field]> extends Choice ? Field : never
}[keyof Rec] &
  string

export interface LookupRow<Rec, Entry extends Choice> extends RowBase<Rec> {
  field: ChoiceField<Rec>
  title: string
  find(keyword: string | null, record: Rec, paging: LookupPaging): Promise<Entry[]>
  /** All entries are known: there is nothing to search. */
  isShort?: boolean
  /** What the row shows while nothing is chosen. */
  placeholder?: string
  /** The choice can be taken back; an empty record is left. */
  clearable?: boolean
  /** Choosing the present entry again counts as a change; otherwise it does nothing. */
  takesAgain?: boolean
  /** Says why the lookup cannot be opened yet. */
  refusal?(record: Rec): string | false | undefined
  /** Runs before another entry is taken. When it is declined, nothing changes. */
  before?(record: Rec, entry: Entry): unknown
  /** Other fields that a new entry changes. */
  after?(record: Rec, entry: Entry): unknown
}

/** A row whose value comes from a server's list. Choosing the present value again changes nothing, unless `takesAgain`. */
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
    clear: clearable ? (record) => Object.assign(record, { [field]: {} }) : undefined,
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
  /** Where the picker starts while no date is chosen; now, without it. */
  start?(record: Rec): number | string | null | undefined
  /** How the record holds the date; in milliseconds without it. */
  write?(date: Date): string | number
  /** A refused date leaves the picker open; the function says why. */
  accepts?(date: Date, record: Rec): boolean
  /** The row looks like the dates around it, but there is nothing to choose. */
  isFixed?(record: Rec): boolean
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
      Object.assign(record, { [field]: row.write?.(date) ?? date.getTime() })
      after?.(record)
    },
  }
}
