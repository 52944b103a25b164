import type { ErrorRecord } from '@/core/pure/envelope'
import { currentScreen } from '@/core/router'
import { handleApiError, raiseLoading } from '@/server'
import { runAction } from '@/ui/messages'

/**
 * A save that runs while the user types on. Later requests wait for it: if it arrived after them, it would
 * restore old figures.
 */
export function backgroundSave() {
  let running: Promise<void> | undefined
  /** Aborted once a request waits for the save. */
  let reading = new AbortController()

  return {
    isRunning: (): boolean => running !== undefined,

    /**
     * Waits for the save, but not for the reading before it: without that nothing has been sent. Never fails, since the
     * next request sends again what wasn't stored.
     */
    async settled(): Promise<void> {
      if (!running) return
      reading.abort()
      const endLoading = raiseLoading()
      await running
      endLoading()
    },

    /**
     * Runs `save`, whose signal ends its reading. It must not show its failure itself: that is done here, unless a
     * request waits for it, or the user has left the screen.
     */
    start(save: (signal: AbortSignal) => Promise<void>): void {
      reading = new AbortController()
      const { signal } = reading
      const screen = currentScreen()
      running = save(signal)
        .catch((failure: ErrorRecord) => {
          if (!signal.aborted && currentScreen() === screen) void runAction(() => handleApiError(failure))
        })
        .finally(() => (running = undefined))
    },
  }
}
