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

/** What `PopupHost` draws at the foot of the screen; one sheet and one date picker serve all screens. */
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
  /** Ten years back and ahead without them. */
  mindate: undefined as Date | undefined,
  maxdate: undefined as Date | undefined,
  confirm: (_date: Date): void => {},
  decline: (): void => {},
})

export type DateKind = 'datetime' | 'date'

/**
 * Offers a sheet of choices, the current one marked. When none is chosen the call fails with `Stopped`, and for the
 * current one too, unless choosing it `takesAgain` what belongs to it.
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
  /** Where the picker starts; now, without one. */
  start?: Date | number | string | null
  type?: DateKind
  /** The first and the last day that are offered. */
  mindate?: Date
  maxdate?: Date
  /** A refused date leaves the picker open; the function says why. */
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
    // The picker can't draw what is no date.
    const currentDate = Number.isNaN(held.getTime()) ? new Date() : held
    const decline = () => reject(new Stopped())
    Object.assign(datePicker, { shown: true, type, currentDate, mindate, maxdate, confirm, decline })
  })
}

// They belong to the screen that asked.
onScreenLeft(() => (sheet.shown = datePicker.shown = false))
