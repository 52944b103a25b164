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
  /** A number is being typed, or is being corrected after it was refused. */
  isTyping: ComputedRef<boolean>
  /** For taps: also true when the tap itself took the focus from the field. */
  refusesTap: () => boolean
  enter: (cell: object) => void
  leave: (cell: object) => void
}

const lockKey: InjectionKey<TypingLock> = Symbol('typing lock')

/** How long after the finger is lifted its click may come. */
const CLICK_DELAY = 300

/**
 * While an amount is being typed, buttons, icons and leaving are off, so that every action reads what
 * the user meant. A tap on a button ends the typing before its click arrives: what counts for a tap is
 * the state at the moment when the finger went down.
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

/** The lock of the page around a component; a component that stands alone is never locked. */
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

/** Whether a number is being typed in this part of the page. It locks the whole page as before. */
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

/** A component's own fields in the lock. One that disappears while it is typed in reports no blur. */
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

/** Sends the focus back to a field whose number was refused. */
export function returnFocus(field: { setFocus(): void }): void {
  isReturning = true
  field.setFocus()
  isReturning = false
}

/** For a field that loses the focus: another one has been refused, and takes it back. */
export const isFocusReturning = (): boolean => isReturning
