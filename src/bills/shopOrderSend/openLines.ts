import { router } from '@/core/router'
import type { Summary } from './summary'

/** The goods whose store orders are shown, and what the list of sums was filtered by. */
export interface SummedLines {
  summary: Summary
  filter: Record<string, unknown>
}

let opened: SummedLines | undefined

/** Opens the orders behind a sum. They are found by more than a path can hold, which the screen takes once. */
export async function openLines(lines: SummedLines): Promise<void> {
  opened = lines
  await router.push({ name: 'shopOrderSendDetails', query: { orderIds: lines.summary.id } })
}

export function takeOpenedLines(): SummedLines | undefined {
  const lines = opened
  opened = undefined
  return lines
}
