import { expect, it, vi } from 'vitest'
import { addAlways, fixIosResize } from './pageSetup'

it('goes on after a failure too, with the value or the error', async () => {
  addAlways()
  const callback = vi.fn(() => 'done')
  expect(await Promise.resolve(1).always(callback)).toBe('done')
  expect(await Promise.reject('no').always(callback)).toBe('done')
  expect(callback.mock.calls).toEqual([[1], [undefined, 'no']])
})

it('keeps the height of the page on an iPhone, and the focused field in view', () => {
  vi.useFakeTimers()
  const agent = 'Mozilla/5.0 (iPhone; CPU iPhone OS 12_1_4 like Mac OS X)'
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(agent)
  vi.spyOn(document.body, 'clientHeight', 'get').mockReturnValue(600)
  const field = document.body.appendChild(document.createElement('input'))
  field.scrollIntoView = vi.fn()

  fixIosResize()
  field.focus()
  window.dispatchEvent(new Event('resize'))
  expect(document.body.style.height).toBe('600px')
  vi.advanceTimersByTime(99)
  expect(field.scrollIntoView).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(field.scrollIntoView).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
