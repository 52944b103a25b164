import { onBeforeUnmount } from 'vue'
import { runAction, SignedOut } from '@/ui/messages'
import type { CellDefinition } from '../line-list/cell'
import { userIsBack } from './askCode'

/**
 * Runs actions one after another: each waits for the requests and the questions of the one before. Where the sign-in
 * expires under one, the next begins when the user is back. Nothing more begins once the page has ended or is gone.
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

/** A cell whose line editor holds up what comes in turn. */
export const editInTurn = <Line>(
  cell: CellDefinition<Line>,
  inTurn: (action: () => unknown) => Promise<void>,
): CellDefinition<Line> => ({
  ...cell,
  edit: cell.edit && ((line) => inTurn(() => cell.edit?.(line))),
})
