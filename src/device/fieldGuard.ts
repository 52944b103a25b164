import { nextTick } from 'vue'
import { $qyToast } from '@/ui/messages'

type Field = HTMLInputElement | HTMLTextAreaElement

/** Milliseconds within which no finger is at the next key. */
const FASTEST_FINGER = 60
/** As many keys at that speed are a scanner's; a busy page may get its further ones a little later. */
const BURST = 3
const BURST_PAUSE = 200
/** No hand types so many at that speed: they are a code, also from a scanner that sends no enter key behind it. */
const CODE = 6

/** Types at the caret, as a finger does. */
function typeInto(field: Field, text: string): void {
  const { selectionStart, selectionEnd } = field
  if (field.readOnly || selectionStart === null || selectionEnd === null) return
  field.setRangeText(text, selectionStart, selectionEnd, 'end')
  field.dispatchEvent(new InputEvent('input', { bubbles: true, inputType: 'insertText', data: text }))
}

/**
 * Keeps what a scanner types out of the field that has the focus, and says so. No single key tells who pressed it,
 * so each waits a moment for the next: a long quick burst was a code, and so was a short one that ends with the
 * enter key; all else goes into the field. Codes begin with a digit, so nothing waits before one.
 *
 * Gives what has to see the keys that are pressed in a field.
 */
export function guardFields(body: HTMLElement): (event: KeyboardEvent, field: Field) => void {
  let keys: string[] = []
  /** When the first and the last of them were pressed: a busy page learns of them later. */
  let since = 0
  let until = 0
  let typedIn: Field
  let timer: ReturnType<typeof setTimeout> | undefined

  function take(): string[] {
    clearTimeout(timer)
    const taken = keys
    keys = []
    return taken
  }

  function refuse(): void {
    take()
    void $qyToast.top('正在输入，刚才的扫码无效')
  }

  async function release(): Promise<void> {
    if (keys.length >= CODE && until - since < FASTEST_FINGER * keys.length) return refuse()
    for (const key of take()) {
      typeInto(typedIn, key)
      // Some fields show what the screen makes of each key.
      await nextTick()
    }
  }

  function hold({ key, timeStamp }: KeyboardEvent, field: Field): void {
    typedIn = field
    if (!keys.length) since = timeStamp
    until = timeStamp
    keys.push(key)
    clearTimeout(timer)
    timer = setTimeout(release, keys.length < BURST ? FASTEST_FINGER : BURST_PAUSE)
  }

  body.addEventListener('blur', release, { capture: true })
  body.addEventListener('pointerdown', release, { capture: true })

  return (event, field) => {
    const { key } = event
    if (key === 'Shift' || field.type === 'password') return
    const isTyped = key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey
    const isHeld = isTyped && !event.repeat && !event.isComposing && (keys.length > 0 || /\d/.test(key))
    const isCode = key === 'Enter' && keys.length >= BURST
    if (isHeld) hold(event, field)
    else if (isCode) refuse()
    else return void release()
    event.preventDefault()
    event.stopPropagation()
  }
}
