import { never } from '@/core/pure/never'

/** Resolves after the time for which a message is shown. Stays pending for 0, a message without an end. */
export function untilHidden(duration: number): Promise<void> {
  return duration === 0 ? never() : new Promise((resolve) => setTimeout(resolve, duration))
}
