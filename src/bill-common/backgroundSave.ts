import type { ErrorRecord } from '@/core/pure/envelope'
import { handleApiError, raiseLoading } from '@/server'
import { runAction } from '@/ui/messages'

/**
 * A save that runs while the user types on. Later requests wait for it: if it arrived after them, it would
 * restore old figures.
 */
export function backgroundSave() {
  let running: Promise<void> | undefined
  let isAwaited = false

  return {
    isRunning: (): boolean => running !== undefined,

    /** Waits for the save. Never fails, since the next request sends again what wasn't stored. */
    async settled(): Promise<void> {
      if (!running) return
      isAwaited = true
      const endLoading = raiseLoading()
      await running
      endLoading()
    },

    /**
     * `save` must not show its failure itself: if a request waits for it, the loading indicator would cover the
     * message.
     */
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
