import { router } from '@/core/router'
import { coverScreen } from '@/ui/messages'

let uncover = () => {}

/** Takes no taps while the device works. Whoever goes back doesn't wait for it. */
export function cover<Answer>(work: Promise<Answer>, message?: string): Promise<Answer> {
  const end = (uncover = coverScreen(message))
  return work.finally(end)
}
// Also where the back key has only closed a popup.
router.afterEach(() => uncover())
