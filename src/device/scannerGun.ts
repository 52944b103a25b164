import { store } from '@/core/state/store'
import { $qyEventBus } from './eventBus'

/** Keys of one code follow each other faster than this; a finger never does. In milliseconds. */
const LONGEST_PAUSE = 200
const CODE_IS_COMPLETE = 300

const isNumberBox = (box: Element | null): box is HTMLInputElement =>
  box?.matches('input[inputmode=decimal]') ?? false

/**
 * Keeps a code out of the amount that is being typed when it is read: no finger types that many digits
 * in one go, and no amount has them. Gives what watches the keys.
 */
function createAmountGuard(): (event: KeyboardEvent, box: HTMLInputElement) => void {
  let amount = ''
  let digits = 0
  let lastKey = 0

  return (event, box) => {
    const isDigit = /^\d$/.test(event.key)
    if (!isDigit || event.timeStamp - lastKey > LONGEST_PAUSE) {
      amount = box.value
      digits = 0
    }
    lastKey = event.timeStamp
    if (isDigit) digits += 1
    if (digits <= store.numberLength) return
    event.preventDefault()
    if (box.value === amount) return
    box.value = amount
    box.dispatchEvent(new Event('input', { bubbles: true }))
  }
}

/** The scanner built into handhelds types what it reads; some models type the digits as function keys. */
export function listenScannerGun(body: HTMLElement): void {
  let code = ''
  let lastKey = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  const guardAmount = createAmountGuard()

  function announce(): void {
    timer = undefined
    $qyEventBus.emit('redCode', code)
  }

  function press(event: KeyboardEvent): void {
    const { activeElement } = document
    if (isNumberBox(activeElement)) guardAmount(event, activeElement)
    if (activeElement?.matches('input, textarea')) return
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
