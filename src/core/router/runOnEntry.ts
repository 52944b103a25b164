import { runAction } from '@/ui/messages'
import { onReturn } from './router'

/**
 * Runs the first action of a screen or popup, and repeats it if the user had to sign
 * in again before it ended.
 */
export function runOnEntry(action: () => unknown): void {
  let hasEnded = false
  const run = () =>
    void runAction(async () => {
      await action()
      hasEnded = true
    })
  run()
  onReturn(() => hasEnded || run())
}
