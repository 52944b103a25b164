import { $qyLoading } from '@/ui/messages'

let pending = 0
let sending = 0

/** The server is changing something. Whoever only waits to read may leave at any time. */
export const isSending = (): boolean => sending > 0

/** Covers the screen until every request that asked for it has settled. Gives the function that ends it. */
export function raiseLoading(reads = false): () => void {
  pending += 1
  if (!reads) sending += 1
  $qyLoading()
  return () => {
    pending -= 1
    if (!reads) sending -= 1
    // A message that has taken the indicator's place runs its own time.
    if (pending === 0 && $qyLoading.isShown()) $qyLoading.close()
  }
}
