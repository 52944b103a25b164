import { beginSending } from '@/core/state/sending'
import { coverScreen } from '@/ui/messages'

/**
 * Covers the screen until every request that called this has settled. Returns the
 * function that ends one cover.
 */
export function raiseLoading(reads = false): () => void {
  const endSending = reads ? undefined : beginSending()
  const uncover = coverScreen()
  return () => {
    endSending?.()
    uncover()
  }
}
