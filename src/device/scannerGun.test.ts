import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { $qyEventBus } from './eventBus'
import { listenScannerGun, redCode2Item } from './scannerGun'

const codes: string[] = []
const take = (code: string) => codes.push(code)

beforeAll(() => listenScannerGun(document.body))
beforeEach(() => {
  vi.useFakeTimers()
  codes.length = 0
  $qyEventBus.on('redCode', take)
})
afterEach(() => {
  vi.runAllTimers()
  $qyEventBus.off('redCode', take)
  vi.useRealTimers()
  document.body.innerHTML = ''
})

let now = 0

/** Presses keys 20 ms apart; a number in `steps` is a pause in milliseconds. */
function press(...steps: (string | number)[]): void {
  for (const step of steps) {
    const pause = typeof step === 'number' ? step : 20
    now += pause
    vi.advanceTimersByTime(pause)
    if (typeof step === 'number') continue
    const event = new KeyboardEvent('keydown', { key: step, bubbles: true })
    Object.defineProperty(event, 'timeStamp', { value: now })
    document.body.dispatchEvent(event)
  }
}

it.each<[name: string, steps: (string | number)[], codes: string[]]>([
  ['a burst', [1000, '6', '9', '0', '1'], ['6901']],
  ['two bursts', [1000, '1', '2', 1000, '3', '4'], ['12', '34']],
  ['function keys', [1000, 'F1', 'F2', 'F10'], ['1210']],
  ['other keys between', [1000, '1', 'Shift', 'a', 'Enter', 'F', '2'], ['12']],
  ['a pause of 200 ms', [1000, '1', 180, '2'], ['12']],
  ['a pause of 250 ms', [1000, '1', 230, '2'], ['2']],
])('%s', (_name, steps, expected) => {
  press(...steps)
  vi.advanceTimersByTime(299)
  expect(codes).toEqual(expected.slice(0, -1))
  vi.advanceTimersByTime(1)
  expect(codes).toEqual(expected)
})

it.each(['input', 'textarea'])('ignores typing into an %s', (tag) => {
  const field = document.body.appendChild(document.createElement(tag))
  press(1000, '1')
  field.focus()
  press('9')
  field.blur()
  press('2', 300)
  expect(codes).toEqual(['12'])
})

it('keeps the Enter after a code from pressing a button', () => {
  const button = document.body.appendChild(document.createElement('button'))
  const heard = vi.fn()
  button.addEventListener('keydown', heard)
  const enter = (timeStamp: number) => {
    const event = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
    Object.defineProperty(event, 'timeStamp', { value: timeStamp })
    return button.dispatchEvent(event)
  }
  press(1000, '6', '9')
  expect([enter(now + 20), heard.mock.calls.length]).toEqual([false, 0])
  expect([enter(now + 1000), heard.mock.calls.length]).toEqual([true, 1])
})

it('separates two codes that a busy page handles together', () => {
  for (const [key, timeStamp] of [
    ['1', 100_000],
    ['2', 101_000],
  ] as const) {
    const event = new KeyboardEvent('keydown', { key, bubbles: true })
    Object.defineProperty(event, 'timeStamp', { value: timeStamp })
    document.body.dispatchEvent(event)
  }
  vi.advanceTimersByTime(300)
  expect(codes).toEqual(['1', '2'])
})

it('separates two codes on an iPhone, whose keys have no time', () => {
  // Later than the keys of the other tests.
  vi.advanceTimersByTime(200_000)
  for (const key of ['1', '2']) {
    const event = new KeyboardEvent('keydown', { key, bubbles: true })
    Object.defineProperty(event, 'timeStamp', { value: 0 })
    document.body.dispatchEvent(event)
    vi.advanceTimersByTime(1000)
  }
  expect(codes).toEqual(['1', '2'])
})

it('splits the code of a stocktake label', () => {
  expect(redCode2Item('1234567890123')).toEqual({ itemCode: '1234567890123' })
  expect(redCode2Item('123456789012345')).toEqual({ itemCode: '123456789012', itemCount: '45' })
})
