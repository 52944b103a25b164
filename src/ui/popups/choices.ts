import { shallowReactive } from 'vue'
import { newDate } from '@/core/pure/dates'
import { onScreenLeft } from '@/core/router'
import { Stopped } from '@/ui/messages'

export interface Choice {
  id?: unknown
  name?: string
  subname?: string
  disabled?: boolean
}

/** The action sheet and the date picker that `PopupHost` draws for all screens. */
export const sheet = shallowReactive({
  shown: false,
  actions: [] as readonly Choice[],
  currentId: undefined as unknown,
  answer: (_choice: Choice): void => {},
  decline: (): void => {},
})

export const datePicker = shallowReactive({
  shown: false,
  type: 'datetime' as DateKind,
  currentDate: new Date(),
  /** Ten years ago and ahead by default. */
  mindate: undefined as Date | undefined,
  maxdate: undefined as Date | undefined,
  confirm: (_date: Date): void => {},
  decline: (): void => {},
})

export type DateKind = 'datetime' | 'date'

/**
 * Lets the user choose from a sheet, with the current choice marked. Fails with `Stopped` if nothing is chosen,
 * or the current choice again; `takesAgain` accepts the latter.
 */
export function chooseOne<Chosen extends Choice>(
  actions: readonly Chosen[],
  currentId?: unknown,
  { takesAgain = false } = {},
): Promise<Chosen> {
  sheet.decline()
  return new Promise<Chosen>((resolve, reject) => {
    const decline = () => reject(new Stopped())
    const isCurrent = ({ id }: Choice) => !takesAgain && currentId !== undefined && id === currentId
    const answer = (choice: Choice) => (isCurrent(choice) ? decline() : resolve(choice as Chosen))
    Object.assign(sheet, { shown: true, actions, currentId, answer, decline })
  })
}

export interface DateQuestion {
  /** The date at the start; now by default. */
  start?: Date | number | string | null
  type?: DateKind
  /** The first and last day. */
  mindate?: Date
  maxdate?: Date
  /** Whether the date is accepted. If not, the picker stays open, and the function has told why. */
  accepts?: (date: Date) => boolean
}

export function pickDate({
  start,
  type = 'datetime',
  mindate,
  maxdate,
  accepts,
}: DateQuestion = {}): Promise<Date> {
  return new Promise((resolve, reject) => {
    const confirm = (date: Date) => {
      if (accepts && !accepts(date)) return
      datePicker.shown = false
      resolve(date)
    }
    const held = newDate(start)
    // The picker can't show an invalid date.
    const currentDate = Number.isNaN(held.getTime()) ? new Date() : held
    const decline = () => reject(new Stopped())
    Object.assign(datePicker, { shown: true, type, currentDate, mindate, maxdate, confirm, decline })
  })
}

// Both close when the user leaves the screen that opened them.
onScreenLeft(() => (sheet.shown = datePicker.shown = false))
