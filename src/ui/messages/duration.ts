import { never } from '@/core/pure/never'

/** Resolves when a message has run its time. One that stays until it is replaced ends the call without result. */
export function hasRun(duration: number): Promise<void> {
  return duration === 0 ? never() : new Promise((resolve) => setTimeout(resolve, duration))
}
