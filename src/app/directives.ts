import type { Directive } from 'vue'

/** Empties the element while the bound value is true. */
export const qyClear: Directive<HTMLElement, boolean> = (element, { value }) => {
  if (value) element.textContent = ''
}

const handlers = new WeakMap<HTMLElement, () => void>()

/** Runs the bound handler on touchend. */
export const qyFastClick: Directive<HTMLElement, () => void> = {
  mounted(element, { value }) {
    handlers.set(element, value)
    element.addEventListener('touchend', value)
  },
  beforeUnmount(element) {
    const handler = handlers.get(element)
    if (handler) element.removeEventListener('touchend', handler)
  },
}
