import { onBeforeUnmount } from 'vue'
import { runAction, SignedOut } from '@/ui/messages'
import type { CellDefinition } from '../line-list/cell'
import { userIsBack } from './askCode'

/**
 * Runs actions one after another: each waits for the requests and questions of the one before. If the sign-in
 * expires during an action, the next one waits until the user is back. None starts after the page has ended.
 */
export function useTurns() {
  let last = Promise.resolve()
  let isOver = false
  const end = () => void (isOver = true)
  onBeforeUnmount(end)

  async function run(action: () => unknown): Promise<void> {
    if (isOver) return
    const isBack = userIsBack()
    try {
      await action()
    } catch (failure) {
      if (failure instanceof SignedOut) await isBack
      throw failure
    }
  }

  return {
    inTurn: (action: () => unknown): Promise<void> => (last = last.then(() => runAction(() => run(action)))),
    isOver: () => isOver,
    end,
  }
}

/** Returns a cell whose line editor takes its turn, so that other actions wait while it is open. */
export const editInTurn = <Line>(
  cell: CellDefinition<Line>,
  inTurn: (action: () => unknown) => Promise<void>,
): CellDefinition<Line> => ({
  ...cell,
  edit: cell.edit && ((line) => inTurn(() => cell.edit?.(line))),
})
