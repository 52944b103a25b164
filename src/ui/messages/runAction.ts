import { Stopped } from './stop'

const shown = new WeakSet<object>()

/** Marks a failure as one that the user has been told of. */
export const markShown = (failure: object): void => void shown.add(failure)

/** Takes what an action has failed with. Only what nobody has told the user, a fault of the program, reaches the console. */
export function endFailed(failure: unknown): void {
  if (!(failure instanceof Stopped || shown.has(failure as object))) console.error(failure)
}

/** Runs what a button does. A stop and a failure that the user has already seen need nothing more. */
export async function runAction(action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (failure) {
    endFailed(failure)
  }
}
