import { beginSending } from '@/core/state/sending'
import { $qyLoading } from '@/ui/messages'

let pending = 0

/** Covers the screen until every request that asked for it has settled. Gives the function that ends it. */
export function raiseLoading(reads = false): () => void {
  pending += 1
  const endSending = reads ? undefined : beginSending()
  $qyLoading()
  return () => {
    pending -= 1
    endSending?.()
    // A message that has taken the indicator's place runs its own time.
    if (pending === 0 && $qyLoading.isShown()) $qyLoading.close()
  }
}
