/**
 * Files of unit tests take turns in a few processes, as a process of its own would cost each of them more than
 * its tests do. So each begins with fresh modules here, and with an empty page that nobody listens to any more.
 */
import { afterAll, vi } from 'vitest'

vi.resetModules()
vi.unstubAllGlobals()
vi.useRealTimers()

/** Forgets in the end who began to listen. */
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
