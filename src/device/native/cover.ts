import { onScreenLeft } from '@/core/router'
import { $qyLoading } from '@/ui/messages'

/** What the screen is covered for. */
let current: object | undefined

function uncover(work = current): void {
  if (!work || work !== current) return
  current = undefined
  // What the device had to say may have taken the indicator's place.
  if ($qyLoading.isShown()) $qyLoading.close()
}

/** Takes no taps while the device works. Whoever goes back doesn't wait for it on the next screen. */
export function cover<Answer>(work: Promise<Answer>, message?: string): Promise<Answer> {
  current = work
  $qyLoading(message)
  return work.finally(() => uncover(work))
}
onScreenLeft(uncover)
