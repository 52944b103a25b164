import { router } from '@/core/router'
import { coverScreen } from '@/ui/messages'

let uncover = () => {}

/** Blocks taps while the device works. Going back ends this early. */
export function cover<Answer>(work: Promise<Answer>, message?: string): Promise<Answer> {
  const end = (uncover = coverScreen(message))
  return work.finally(end)
}
// Vue Router also calls this when the back key has only closed a popup.
router.afterEach(() => uncover())
