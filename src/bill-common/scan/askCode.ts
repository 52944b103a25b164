import { onReturn, onScreenLeft } from '@/core/router'
import { SignedOut, Stopped } from '@/ui/messages'

let resolveReturn = () => {}
const nextReturn = () => new Promise<void>((resolve) => (resolveReturn = resolve))
let isBack = nextReturn()
onReturn(() => {
  resolveReturn()
  isBack = nextReturn()
})

/** Resolves the next time that a user has signed in again, and his screen is back. */
export const userIsBack = (): Promise<void> => isBack

const asked = new Set<object>()
onScreenLeft(() => asked.clear())

/**
 * Looks up a code, and asks again if the user had to sign in meanwhile: he has scanned the goods already, and
 * wouldn't notice that the code didn't count.
 */
export async function askCode<Answer>(find: () => Promise<Answer>): Promise<Answer> {
  const lookup = {}
  asked.add(lookup)
  try {
    for (;;) {
      const comesBack = isBack
      try {
        return await find()
      } catch (failure) {
        if (!(failure instanceof SignedOut)) throw failure
      }
      await comesBack
      // The code belongs to a screen that is gone.
      if (!asked.has(lookup)) throw new Stopped()
    }
  } finally {
    asked.delete(lookup)
  }
}
