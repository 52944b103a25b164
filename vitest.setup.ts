/**
 * Test files share a few processes, because starting a process takes longer than most tests. Each file
 * therefore gets fresh modules, and an empty page without the listeners of earlier files.
 */
import { afterAll, vi } from 'vitest'

vi.resetModules()
vi.unstubAllGlobals()
vi.useRealTimers()

/** Removes the listeners that a test file has added once it ends. */
function lendListeners(target: EventTarget): void {
  const { addEventListener } = target
  const listeners: Parameters<EventTarget['addEventListener']>[] = []
  target.addEventListener = (...listener: (typeof listeners)[number]) => {
    listeners.push(listener)
    addEventListener.apply(target, listener)
  }
  afterAll(() => {
    target.addEventListener = addEventListener
    for (const listener of listeners) target.removeEventListener(...listener)
  })
}

if (typeof document !== 'undefined') {
  document.body.replaceWith(document.createElement('body'))
  localStorage.clear()
  sessionStorage.clear()
  history.replaceState(null, '', '/')
  lendListeners(window)
  lendListeners(document)
}
