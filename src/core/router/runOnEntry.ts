import { runAction } from '@/ui/messages'
import { onReturn } from './router'

/** For what a screen or a popup begins with: runs it, and again if its user had to sign in anew before it ended. */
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
