import { Stopped } from './stop'

const shown = new WeakSet<object>()

/** Marks a failure as already shown to the user. */
export const markShown = (failure: object): void => void shown.add(failure)

/** Logs the failure of an action, unless it is a stop or the user has seen it: the rest are faults of the program. */
export function endFailed(failure: unknown): void {
  if (!(failure instanceof Stopped || shown.has(failure as object))) console.error(failure)
}

/** Runs the action of a button. Handles its failure, so that the caller needs no `catch`. */
export async function runAction(action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (failure) {
    endFailed(failure)
  }
}
