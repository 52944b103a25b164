import type { ErrorRecord } from '@/core/pure/envelope'
import { handleApiError, raiseLoading } from '@/server'
import { runAction } from '@/ui/messages'

/**
 * A save that runs while the user types on. It covers nothing, so whatever is sent next has to wait for it:
 * a slow one would arrive behind that, and put old figures back.
 */
export function backgroundSave() {
  let running: Promise<void> | undefined
  let isAwaited = false

  return {
    isRunning: (): boolean => running !== undefined,

    /** Never fails: what was not stored is sent again by whoever waits here. */
    async settled(): Promise<void> {
      if (!running) return
      isAwaited = true
      const endLoading = raiseLoading()
      await running
      endLoading()
    },

    /** The request may not show its failure by itself: a message would lie under the indicator of who waits. */
    start(save: Promise<void>): void {
      isAwaited = false
      running = save
        .catch((failure: ErrorRecord) => {
          if (!isAwaited) void runAction(() => handleApiError(failure))
        })
        .finally(() => (running = undefined))
    },
  }
}
