import {
  computed,
  inject,
  onScopeDispose,
  provide,
  shallowReactive,
  type ComputedRef,
  type InjectionKey,
} from 'vue'

export interface TypingLock {
  /** Whether a number is being typed, or corrected after a refusal. */
  isTyping: ComputedRef<boolean>
  /** Whether to ignore a tap: a number is being typed, or was when the finger went down. */
  refusesTap: () => boolean
  enter: (cell: object) => void
  leave: (cell: object) => void
}

const lockKey: InjectionKey<TypingLock> = Symbol('typing lock')

/** The longest time between lifting the finger and the click. */
const CLICK_DELAY = 300

/**
 * Locks buttons, icons and leaving while an amount is being typed, so that no action reads a half-typed one. A
 * tap on a button ends the typing before its click arrives, so a tap counts as of the moment when the finger
 * went down.
 */
export function useTypingLock(): TypingLock {
  const cells = shallowReactive(new Set<object>())
  let heldAtTouch = false

  const touched = () => (heldAtTouch = cells.size > 0)
  const lifted = () => setTimeout(() => (heldAtTouch = false), CLICK_DELAY)
  document.addEventListener('pointerdown', touched, true)
  document.addEventListener('pointerup', lifted, true)
  document.addEventListener('pointercancel', lifted, true)
  onScopeDispose(() => {
    document.removeEventListener('pointerdown', touched, true)
    document.removeEventListener('pointerup', lifted, true)
    document.removeEventListener('pointercancel', lifted, true)
  })

  const lock: TypingLock = {
    isTyping: computed(() => cells.size > 0),
    refusesTap: () => heldAtTouch || cells.size > 0,
    enter: (cell) => cells.add(cell),
    leave: (cell) => cells.delete(cell),
  }
  provide(lockKey, lock)
  return lock
}

/** Returns the lock of the page around a component. Without a page nothing is ever locked. */
export function useLockOfPage(): TypingLock {
  return inject(
    lockKey,
    () => ({
      isTyping: computed(() => false),
      refusesTap: () => false,
      enter: () => {},
      leave: () => {},
    }),
    true,
  )
}

/**
 * Returns a test whether a number is being typed in this part of the page. The whole page is locked all the
 * same.
 */
export function useTypingWithin(): () => boolean {
  const lock = useLockOfPage()
  const cells = shallowReactive(new Set<object>())
  provide(lockKey, {
    ...lock,
    enter(cell) {
      cells.add(cell)
      lock.enter(cell)
    },
    leave(cell) {
      cells.delete(cell)
      lock.leave(cell)
    },
  })
  return () => cells.size > 0
}

/**
 * Registers a component's fields in the lock. A field that disappears while it is typed in reports no blur, so
 * it is removed with the component.
 */
export function useTypingFields() {
  const lock = useLockOfPage()
  const fields: Record<string, object> = {}
  const markOf = (field: string) => (fields[field] ??= {})
  onScopeDispose(() => Object.values(fields).forEach(lock.leave))

  return {
    enter: (field: string) => lock.enter(markOf(field)),
    leave: (field: string) => lock.leave(markOf(field)),
  }
}

let isReturning = false

/** Returns the focus to a field whose number was refused, and marks it while it shows that number. */
export function returnFocus(field: { setFocus(): void }): void {
  isReturning = true
  field.setFocus()
  isReturning = false

  const input = document.activeElement
  if (!(input instanceof HTMLInputElement)) return
  const refused = Number(input.value)
  const mark = () => input.setAttribute('aria-invalid', String(Number(input.value) === refused))
  // Leaving the field has its number checked again. If that has already returned the focus, the new mark stays.
  const unmark = () => {
    if (document.activeElement === input) return
    input.removeEventListener('input', mark)
    input.removeEventListener('blur', unmark)
    input.removeAttribute('aria-invalid')
  }
  mark()
  input.addEventListener('input', mark)
  input.addEventListener('blur', unmark)
}

/** Whether `returnFocus` is moving the focus: the field that loses it then doesn't check its number. */
export const isFocusReturning = (): boolean => isReturning
