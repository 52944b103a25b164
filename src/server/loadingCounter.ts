import { beginSending } from '@/core/state/sending'
import { coverScreen } from '@/ui/messages'

/** Covers the screen until every request that asked for it has settled. Gives the function that ends it. */
export function raiseLoading(reads = false): () => void {
  const endSending = reads ? undefined : beginSending()
  const uncover = coverScreen()
  return () => {
    endSending?.()
    uncover()
  }
}
