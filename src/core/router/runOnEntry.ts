import { runAction, SignedOut } from '@/ui/messages'
import { onReturn } from './router'

/**
 * Runs the first action of a screen or popup, and repeats it if the user had to sign in again before it ended. After any
 * other failure he goes on without it, and a repetition would replace what he has filled in since.
 */
export function runOnEntry(action: () => unknown): void {
  let hasEnded = false
  const run = () =>
    void runAction(async () => {
      try {
        await action()
        hasEnded = true
      } catch (failure) {
        hasEnded ||= !(failure instanceof SignedOut)
        throw failure
      }
    })
  run()
  onReturn(() => hasEnded || run())
}
