import { onReturn, onScreenLeft } from '@/core/router'
import { SignedOut, Stopped } from '@/ui/messages'

let letOn = () => {}
const nextReturn = () => new Promise<void>((resolve) => (letOn = resolve))
let isBack = nextReturn()
onReturn(() => {
  letOn()
  isBack = nextReturn()
})

/** The next time that a screen is back because its user has signed in again. */
export const userIsBack = (): Promise<void> => isBack

const asked = new Set<object>()
onScreenLeft(() => asked.clear())

/**
 * Looks up what a code stands for, once more where its user had to sign in again meanwhile: the goods are in the
 * user's hands already, and nobody would miss a code that counts for nothing.
 */
export async function askCode<Answer>(find: () => Promise<Answer>): Promise<Answer> {
  const lookup = {}
  asked.add(lookup)
  try {
    for (;;) {
      const isAgain = isBack
      try {
        return await find()
      } catch (failure) {
        if (!(failure instanceof SignedOut)) throw failure
      }
      await isAgain
      // It belongs to a screen that is gone.
      if (!asked.has(lookup)) throw new Stopped()
    }
  } finally {
    asked.delete(lookup)
  }
}
