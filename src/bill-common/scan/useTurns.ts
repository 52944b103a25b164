import { onBeforeUnmount } from 'vue'
import { onReturn } from '@/core/router'
import { runAction } from '@/ui/messages'
import type { CellDefinition } from '../line-list/cell'

/**
 * Runs actions one after another: each waits for the requests and the questions of the one before.
 * Nothing more begins once the page has ended or is gone.
 */
export function useTurns() {
  let last = Promise.resolve()
  let isOver = false
  const end = () => void (isOver = true)
  onBeforeUnmount(end)
  onReturn(() => (last = Promise.resolve()))

  return {
    inTurn: (action: () => unknown): Promise<void> =>
      (last = last.then(() => (isOver ? undefined : runAction(action)))),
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
