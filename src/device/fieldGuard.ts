import { nextTick } from 'vue'
import { $qyToast } from '@/ui/messages'

type Field = HTMLInputElement | HTMLTextAreaElement

/** Milliseconds between two keys; fingers are slower. */
const FASTEST_FINGER = 60
/**
 * This many keys at that speed come from a scanner. On a busy page the next ones may arrive a little later.
 */
const BURST = 3
const BURST_PAUSE = 200
/** This many keys at that speed are always a code, even if the scanner sends no enter key after them. */
const CODE = 6

/**
 * Returns when a key was pressed. The event's own time counts, since a busy page handles events late, but on iPhones it
 * is always 0.
 */
export const pressedAt = ({ timeStamp }: KeyboardEvent): number => timeStamp || performance.now()

/** Types text at the caret, with the events of real typing. */
function typeInto(field: Field, text: string): void {
  const { selectionStart, selectionEnd } = field
  if (field.readOnly || selectionStart === null || selectionEnd === null) return
  field.setRangeText(text, selectionStart, selectionEnd, 'end')
  field.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'insertText', data: text }))
}

/**
 * Keeps scanned codes out of the focused field, if it is inside of an element with `data-refuses-codes`, and
 * tells the user. These are amounts and moneys, and the searches of pages that count codes, where a code in the
 * field would be missing from the count. All other fields take codes like typed text.
 *
 * A single key doesn't reveal who pressed it, so each digit is held back until the next one can arrive. A long
 * fast burst is a code, and so is a short one that ends with the enter key; all other keys are typed into the
 * field. Codes begin with a digit, so other keys are only held back after one.
 *
 * Returns the handler for keys that are pressed in a field.
 */
export function guardFields(body: HTMLElement): (event: KeyboardEvent, field: Field) => void {
  let keys: string[] = []
  /** When each held key was pressed. */
  let times: number[] = []
  let typedIn: Field
  let timer: ReturnType<typeof setTimeout> | undefined

  function take(): string[] {
    clearTimeout(timer)
    const taken = keys
    keys = []
    times = []
    return taken
  }

  function refuse(): void {
    take()
    void $qyToast.top('正在输入，刚才的扫码无效')
  }

  /**
   * Whether `count` held keys in a row came as quickly as a scanner's. Their own times tell: a busy page also handles the
   * keys of a finger at once, and a code together with the digits that were typed before it.
   */
  const isBurst = (count: number) =>
    times.some((time, index) => (times[index + count - 1] ?? Infinity) - time < FASTEST_FINGER * count)

  async function release(): Promise<void> {
    if (isBurst(CODE)) return refuse()
    for (const key of take()) {
      typeInto(typedIn, key)
      // Some fields reformat their text after each key.
      await nextTick()
    }
  }

  function hold(event: KeyboardEvent, field: Field): void {
    typedIn = field
    keys.push(event.key)
    times.push(pressedAt(event))
    clearTimeout(timer)
    timer = setTimeout(release, keys.length < BURST ? FASTEST_FINGER : BURST_PAUSE)
  }

  body.addEventListener('blur', release, { capture: true })
  body.addEventListener('pointerdown', release, { capture: true })

  return (event, field) => {
    const { key } = event
    if (key === 'Shift' || !field.closest('[data-refuses-codes]')) return
    const isTyped = key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey
    const isHeld = isTyped && !event.repeat && !event.isComposing && (keys.length > 0 || /\d/.test(key))
    const isCode = key === 'Enter' && isBurst(BURST)
    if (isHeld) hold(event, field)
    else if (isCode) refuse()
    else return void release()
    event.preventDefault()
    event.stopPropagation()
  }
}
