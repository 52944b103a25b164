import { onBeforeUnmount } from 'vue'
import { $qyToast, runAction } from '@/ui/messages'

export interface ScanWork<Found> {
  /** Asks the server what a code stands for. Not an async function: one that awaits `$qyApi` never fails. */
  find(code: string): PromiseLike<Found | undefined>
  take(found: Found): unknown
  /** Shown for a code that the server doesn't know. */
  missing: string
}

/**
 * Works scanned codes off one after another: a code waits for the lookup and the questions of the one
 * before. So does anything else that runs `inTurn`, such as handing over what was scanned. Nothing more
 * happens once the page has ended or is gone.
 */
export function useScans<Found>({ find, take, missing }: ScanWork<Found>) {
  let last = Promise.resolve()
  let isOver = false

  const inTurn = (action: () => unknown): Promise<void> =>
    (last = last.then(() => (isOver ? undefined : runAction(action))))

  async function work(code: string): Promise<void> {
    const found = await find(code)
    if (isOver) return
    if (found) await take(found)
    else void $qyToast.top(missing)
  }

  const end = () => void (isOver = true)
  onBeforeUnmount(end)

  return { scan: (code: string) => inTurn(() => work(code)), inTurn, end }
}
