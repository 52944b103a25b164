import { expect, it, vi } from 'vitest'
import { addAlways, fixIosResize } from './pageSetup'

it('runs after success and failure, with the value or the error', async () => {
  addAlways()
  const callback = vi.fn(() => 'done')
  expect(await Promise.resolve(1).always(callback)).toBe('done')
  expect(await Promise.reject('no').always(callback)).toBe('done')
  expect(callback.mock.calls).toEqual([[1], [undefined, 'no']])
})

it("keeps the page's height on an iPhone until it is rotated, and the focused field visible", () => {
  vi.useFakeTimers()
  const agent = 'Mozilla/5.0 (iPhone; CPU iPhone OS 12_1_4 like Mac OS X)'
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(agent)
  const { body } = document
  const screen = { width: 375, height: 600 }
  vi.spyOn(body, 'clientWidth', 'get').mockImplementation(() => screen.width)
  vi.spyOn(body, 'clientHeight', 'get').mockImplementation(
    () => parseInt(body.style.height, 10) || screen.height,
  )
  vi.spyOn(window, 'innerWidth', 'get').mockImplementation(() => screen.width)
  vi.spyOn(window, 'innerHeight', 'get').mockImplementation(() => screen.height)
  const resize = (width: number, height: number) => {
    Object.assign(screen, { width, height })
    window.dispatchEvent(new Event('resize'))
    return body.clientHeight
  }
  const field = body.appendChild(document.createElement('input'))
  field.scrollIntoView = vi.fn()

  fixIosResize()
  field.focus()
  expect(resize(375, 300)).toBe(600)
  vi.advanceTimersByTime(99)
  expect(field.scrollIntoView).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(field.scrollIntoView).toHaveBeenCalledOnce()
  // The user may have scrolled on before he closes the keyboard.
  resize(375, 600)
  vi.advanceTimersByTime(100)
  expect(field.scrollIntoView).toHaveBeenCalledOnce()

  // Rotated while the keyboard is open: this isn't the page's full height.
  expect(resize(667, 120)).toBe(120)
  field.blur()
  expect(resize(667, 330)).toBe(330)
  field.focus()
  expect(resize(667, 120)).toBe(330)
  field.blur()
  expect(resize(375, 600)).toBe(600)
  vi.useRealTimers()
})
