import { waitingScreen } from '@/core/router'
import { $qyEventBus } from './eventBus'
import { guardFields } from './fieldGuard'

/** Keys of one code follow each other faster than this; a finger never does. In milliseconds. */
const LONGEST_PAUSE = 200
const CODE_IS_COMPLETE = 300

const isField = (element: Element | null): element is HTMLInputElement | HTMLTextAreaElement =>
  element?.matches('input, textarea') ?? false

/** The scanner built into handhelds types what it reads; some models type the digits as function keys. */
export function listenScannerGun(body: HTMLElement): void {
  let code = ''
  let lastKey = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  const guardField = guardFields(body)

  function announce(): void {
    timer = undefined
    // The screen that would hear it waits for its user to sign in again.
    if (!waitingScreen.value) $qyEventBus.emit('redCode', code)
  }

  function press(event: KeyboardEvent): void {
    const { activeElement } = document
    if (isField(activeElement)) return guardField(event, activeElement)
    // The time of the press, not of its handling: a busy page may get two codes at once.
    const pause = event.timeStamp - lastKey
    const digits = event.key.replace(/^F(?=\d)/, '')
    if (!/^\d+$/.test(digits)) {
      // The Enter behind a code must not press the button that was tapped last, nor agree to a question.
      if (pause < CODE_IS_COMPLETE) {
        event.preventDefault()
        event.stopPropagation()
      }
      return
    }

    lastKey = event.timeStamp
    clearTimeout(timer)
    if (timer !== undefined && pause >= CODE_IS_COMPLETE) announce()
    if (pause > LONGEST_PAUSE) code = ''
    code += digits
    timer = setTimeout(announce, CODE_IS_COMPLETE)
  }

  body.addEventListener('keydown', press, { capture: true })
}

/** Codes from the stock-taking label carry a check digit and the counted amount behind the item's code. */
export function redCode2Item(code: string): { itemCode: string; itemCount?: string } {
  return code.length > 13 ? { itemCode: code.slice(0, 12), itemCount: code.slice(13) } : { itemCode: code }
}
