import { $qyToast } from '@/ui/messages'
import { useTurns } from './useTurns'

export interface ScanWork<Found> {
  /** Asks the server what a code stands for. Not an async function: one that awaits `$qyApi` never fails. */
  find(code: string): PromiseLike<Found | undefined>
  take(found: Found): unknown
  /** Shown for a code that the server doesn't know. */
  missing: string
}

/** Works scanned codes off one after another. What else must not meet a code half-way runs `inTurn` too. */
export function useScans<Found>({ find, take, missing }: ScanWork<Found>) {
  const { inTurn, isOver, end } = useTurns()

  async function work(code: string): Promise<void> {
    const found = await find(code)
    if (isOver()) return
    if (found) await take(found)
    else void $qyToast.top(missing)
  }

  return { scan: (code: string) => inTurn(() => work(code)), inTurn, end }
}
