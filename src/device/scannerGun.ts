import { $qyEventBus } from './eventBus'

/** Keys of one code follow each other faster than this; a finger never does. In milliseconds. */
const LONGEST_PAUSE = 200
const CODE_IS_COMPLETE = 300

/** The scanner built into handhelds types what it reads; some models type the digits as function keys. */
export function listenScannerGun(body: HTMLElement): void {
  let code = ''
  let lastKey = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function announce(): void {
    timer = undefined
    $qyEventBus.emit('redCode', code)
  }

  body.addEventListener('keydown', ({ key, timeStamp }) => {
    if (document.activeElement?.matches('input, textarea')) return
    const digits = key.replace(/^F(?=\d)/, '')
    if (!/^\d+$/.test(digits)) return

    // The time of the press, not of its handling: a busy page may get two codes at once.
    const pause = timeStamp - lastKey
    lastKey = timeStamp
    clearTimeout(timer)
    if (timer !== undefined && pause >= CODE_IS_COMPLETE) announce()
    if (pause > LONGEST_PAUSE) code = ''
    code += digits
    timer = setTimeout(announce, CODE_IS_COMPLETE)
  })
}

/** Codes from the stock-taking label carry a check digit and the counted amount behind the item's code. */
export function redCode2Item(code: string): { itemCode: string; itemCount?: string } {
  return code.length > 13 ? { itemCode: code.slice(0, 12), itemCount: code.slice(13) } : { itemCode: code }
}
