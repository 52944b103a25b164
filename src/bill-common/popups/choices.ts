import { shallowReactive } from 'vue'
import { newDate } from '@/core/pure/dates'
import { endWithoutResult } from '@/core/pure/never'

export interface Choice {
  id?: unknown
  name?: string
  subname?: string
}

/** What `PopupHost` draws at the foot of the screen; one sheet and one date picker serve all screens. */
export const sheet = shallowReactive({
  shown: false,
  actions: [] as readonly Choice[],
  answer: (_choice: Choice): void => {},
})

export const datePicker = shallowReactive({
  shown: false,
  type: 'datetime' as DateKind,
  currentDate: new Date(),
  confirm: (_date: Date): void => {},
})

export type DateKind = 'datetime' | 'date'

/** Offers a sheet of choices. Choosing the current one changes nothing, and ends the call as "cancel" does. */
export function chooseOne<Chosen extends Choice>(
  actions: readonly Chosen[],
  currentId?: unknown,
): Promise<Chosen> {
  return new Promise<Chosen>((resolve) => {
    const answer = (choice: Choice) => resolve(choice as Chosen)
    Object.assign(sheet, { shown: true, actions, answer })
  }).then((choice) => (currentId !== undefined && choice.id === currentId ? endWithoutResult() : choice))
}

export interface DateQuestion {
  /** Where the picker starts; now, without one. */
  start?: Date | number | string | null
  type?: DateKind
  /** A refused date leaves the picker open; the function says why. */
  accepts?: (date: Date) => boolean
}

export function pickDate({ start, type = 'datetime', accepts }: DateQuestion = {}): Promise<Date> {
  return new Promise((resolve) => {
    const confirm = (date: Date) => {
      if (accepts && !accepts(date)) return
      datePicker.shown = false
      resolve(date)
    }
    const currentDate = typeof start === 'number' ? new Date(start) : newDate(start)
    Object.assign(datePicker, { shown: true, type, currentDate, confirm })
  })
}
