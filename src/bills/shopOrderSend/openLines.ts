import { router } from '@/core/router'
import type { Summary } from './summary'

/** The goods whose store orders are shown, and the filter behind their total. */
export interface SummedLines {
  summary: Summary
  filter: Record<string, unknown>
}

let opened: SummedLines | undefined

/** Opens the store orders behind a total. The details screen takes them from here once: they don't fit into a URL. */
export async function openLines(lines: SummedLines): Promise<void> {
  opened = lines
  await router.push({ name: 'shopOrderSendDetails', query: { orderIds: lines.summary.id } })
}

export function takeOpenedLines(): SummedLines | undefined {
  const lines = opened
  opened = undefined
  return lines
}
