import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { $qyToast } from '@/ui/messages'
import { guardFields } from './fieldGuard'

vi.mock('@/ui/messages', () => ({ $qyToast: { top: vi.fn() } }))

let field: HTMLInputElement
const heard = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.clearAllMocks()
  document.body.innerHTML = '<main data-refuses-codes><input value="16"></main>'
  const body = document.querySelector('main') as HTMLElement
  field = document.querySelector('input') as HTMLInputElement
  field.addEventListener('input', heard)
  field.select()
  const guard = guardFields(body)
  body.addEventListener('keydown', (event) => guard(event, field), { capture: true })
})
afterEach(() => vi.useRealTimers())

/** Returns whether the browser would carry out the key's default action. */
function press(key: string, own = {}): boolean {
  const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
  const isFree = field.dispatchEvent(Object.defineProperties(event, own))
  if (isFree && key.length === 1)
    field.setRangeText(key, field.selectionStart ?? 0, field.selectionEnd ?? 0, 'end')
  return isFree
}

async function type(text: string, pause: number): Promise<void> {
  for (const key of text) {
    press(key)
    await vi.advanceTimersByTimeAsync(pause)
  }
}

it.each(['6901104000000', '12345678', '6901;5;PC0107'])(
  'lets nothing of the code %s through, with or without the enter key, and says so',
  async (code) => {
    for (const [count, ends] of [true, false].entries()) {
      await type(code, 10)
      if (ends) expect(press('Enter')).toBe(false)
      await vi.runAllTimersAsync()
      expect([field.value, heard.mock.calls.length]).toEqual(['16', 0])
      expect($qyToast.top).toHaveBeenCalledTimes(count + 1)
    }
  },
)

it.each([
  ['by hand', '123456789', 100],
  ['by a hurried hand', '12.5', 40],
  ['as a word', 'abc1', 10],
])('lets through what is typed %s', async (_name, text, pause) => {
  await type(text, pause)
  await vi.runAllTimersAsync()
  expect(field.value).toBe(text)
  expect(press('Enter')).toBe(true)
})

it('takes no number that is typed on an iPhone for a code, though its keys have no time', async () => {
  for (const [index, key] of [...'1234.56'].entries()) {
    press(key, { timeStamp: { value: 0 } })
    await vi.advanceTimersByTimeAsync(index < 2 ? 50 : 150)
  }
  await vi.runAllTimersAsync()
  expect(field.value).toBe('1234.56')
})

it.each([
  ['250', [0, 110, 220], '250'],
  ['2690', [0, 300, 310, 320], '16'],
])('tells numbers from codes when a busy page handles all keys at once: %s', async (text, times, shown) => {
  times.forEach((time, index) => press(text.charAt(index), { timeStamp: { value: 1000 + time } }))
  press('Enter')
  await vi.runAllTimersAsync()
  expect(field.value).toBe(shown)
})

it('types the held keys into the field when the user leaves it', async () => {
  await type('12', 10)
  field.dispatchEvent(new FocusEvent('blur'))
  await Promise.resolve()
  expect(field.value).toBe('12')
})
