import { onBeforeUnmount } from 'vue'
import { runAction } from '@/ui/messages'
import type { CellDefinition } from '../line-list/cell'
import { isAskingCode, userIsBack } from './askCode'

/**
 * Runs actions one after another: each waits for the requests and the questions of the one before.
 * Nothing more begins once the page has ended or is gone. An action under which the sign-in expires never ends, unless
 * it only asks for a code by then; those behind it go on when the user is back.
 */
export function useTurns() {
  let last = Promise.resolve()
  let isOver = false
  const end = () => void (isOver = true)
  onBeforeUnmount(end)

  async function endOf(turn: Promise<void>): Promise<void> {
    let hasEnded = false
    const ending = turn.then(() => (hasEnded = true))
    do await Promise.race([ending, userIsBack()])
    while (!hasEnded && isAskingCode())
  }

  return {
    inTurn(action: () => unknown): Promise<void> {
      const turn = last.then(() => (isOver ? undefined : runAction(action)))
      last = last.then(() => endOf(turn))
      return turn
    },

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
