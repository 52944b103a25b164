import { onBeforeUnmount } from 'vue'
import { onReturn } from '@/core/router'
import { runAction } from '@/ui/messages'
import type { CellDefinition } from '../line-list/cell'

/**
 * Runs actions one after another: each waits for the requests and the questions of the one before.
 * Nothing more begins once the page has ended or is gone. An action under which the sign-in expires never ends, unless
 * it only reads something by then (`ask`); those behind it go on when the user is back.
 */
export function useTurns() {
  let last = Promise.resolve()
  let isOver = false
  const end = () => void (isOver = true)
  onBeforeUnmount(end)

  let letOn = () => {}
  const nextReturn = () => new Promise<void>((resolve) => (letOn = resolve))
  let isBack = nextReturn()
  onReturn(() => {
    letOn()
    isBack = nextReturn()
  })

  let isAsking = false
  async function endOf(turn: Promise<void>): Promise<void> {
    do await Promise.race([turn, isBack])
    while (isAsking)
  }

  return {
    inTurn(action: () => unknown): Promise<void> {
      const turn = last.then(() => (isOver ? undefined : runAction(action)))
      last = last.then(() => endOf(turn))
      return turn
    },

    /** Reads something for the action whose turn it is, once more where its user had to sign in again. */
    async ask<Answer>(find: () => PromiseLike<Answer>): Promise<Answer> {
      isAsking = true
      try {
        for (;;) {
          const found = await Promise.race([find().then((answer) => ({ answer })), isBack])
          if (found) return found.answer
        }
      } finally {
        isAsking = false
      }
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
