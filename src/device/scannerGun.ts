import { waitingScreen } from '@/core/router'
import { $qyEventBus } from './eventBus'
import { guardFields, pressedAt } from './fieldGuard'

/** Milliseconds between two keys of a code, at most; fingers are slower. */
const LONGEST_PAUSE = 200
const CODE_IS_COMPLETE = 300

const isField = (element: Element | null): element is HTMLInputElement | HTMLTextAreaElement =>
  element?.matches('input, textarea') ?? false

/**
 * Listens to a handheld's built-in scanner, which types the codes that it reads; some models send the digits
 * as function keys.
 */
export function listenScannerGun(body: HTMLElement): void {
  let code = ''
  let lastKey = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  const guardField = guardFields(body)

  function announce(): void {
    timer = undefined
    // The screen that listens is hidden until its user has signed in again.
    if (!waitingScreen.value) $qyEventBus.emit('redCode', code)
  }

  function press(event: KeyboardEvent): void {
    const { activeElement } = document
    if (isField(activeElement)) return guardField(event, activeElement)
    // Uses the time of the key press, not of its handling: a busy page may handle two codes at once.
    const time = pressedAt(event)
    const pause = time - lastKey
    const digits = event.key.replace(/^F(?=\d)/, '')
    if (!/^\d+$/.test(digits)) {
      // The Enter after a code must not press the focused button or confirm a dialog.
      if (pause < CODE_IS_COMPLETE) {
        event.preventDefault()
        event.stopPropagation()
      }
      return
    }

    lastKey = time
    clearTimeout(timer)
    if (timer !== undefined && pause >= CODE_IS_COMPLETE) announce()
    if (pause > LONGEST_PAUSE) code = ''
    code += digits
    timer = setTimeout(announce, CODE_IS_COMPLETE)
  }

  body.addEventListener('keydown', press, { capture: true })
}

/** Codes of stocktake labels append a check digit and the counted amount to the item's code. */
export function redCode2Item(code: string): { itemCode: string; itemCount?: string } {
  return code.length > 13 ? { itemCode: code.slice(0, 12), itemCount: code.slice(13) } : { itemCode: code }
}
