import { onBeforeUnmount } from 'vue'
import { runAction } from '@/ui/messages'

/**
 * Runs actions one after another: each waits for the requests and the questions of the one before.
 * Nothing more begins once the page has ended or is gone.
 */
export function useTurns() {
  let last = Promise.resolve()
  let isOver = false
  const end = () => void (isOver = true)
  onBeforeUnmount(end)

  return {
    inTurn: (action: () => unknown): Promise<void> =>
      (last = last.then(() => (isOver ? undefined : runAction(action)))),
    isOver: () => isOver,
    end,
  }
}
