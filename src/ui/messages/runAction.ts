import { Declined } from './dialog'

/**
 * Runs what a button does. A declined question and a failure that the user has already seen need
 * nothing more; anything else is a fault of the program and reaches the console.
 */
export async function runAction(action: () => unknown): Promise<void> {
  try {
    await action()
  } catch (error) {
    if (error instanceof Declined) return
    if (error instanceof Error) console.error(error)
  }
}
