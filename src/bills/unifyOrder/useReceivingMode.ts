import { ref, watch } from 'vue'
import { deepCopy } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { inEdition } from '@/bill-common/editions'
import { followLines, mergeLines, spreadRow } from './merging'
import type { DistributionBill, DistributionLine as Line } from './record'

/** One edition knows nothing else than goods that are received together. */
export const alwaysMerges = (): boolean =>
  inEdition('ED_LARCH') && store.systemParams.sysDistributionInEditInHouse === 1

const mergesFirst = () => alwaysMerges() || store.systemParams.sysDefaultReceivingMode === 1

/**
 * Line by line (分批), or the same goods together (合批). The latter is a view: the bill's lines follow each
 * change of a row at once, and are what is sent.
 */
export function useReceivingMode(bill: DistributionBill) {
  const isMerged = ref<boolean>()
  const rows = ref<Line[]>([])
  /** The lines as they were when the rows were made. */
  let held = new Map<string, Line>()

  function enter(merged = mergesFirst()): void {
    isMerged.value = merged
    if (!merged) return
    held = new Map(deepCopy([...bill.lines]).map((line) => [line.id ?? '', line]))
    rows.value = mergeLines(bill.lines)
  }

  /** After a change of a line; for a row, its lines follow. */
  function follow(row: Line): void {
    if (!isMerged.value || !row.ids) return
    const lines = spreadRow(
      row,
      row.ids.flatMap((id) => held.get(id) ?? []),
    )
    for (const { uuid: _own, ...line } of lines) {
      const known = bill.lines.find(({ id }) => id === line.id)
      if (known) Object.assign(known, { changeType: undefined }, line)
    }
    followLines(row, lines)
  }

  // Each reading brings a new header, and other lines with it.
  watch(
    () => bill.header,
    () => enter(isMerged.value),
  )

  return {
    isMerged: () => isMerged.value === true,
    lines: () => (isMerged.value ? rows.value : bill.lines),
    enter,
    follow,

    /** Takes over what a page has made of a copy of the lines. */
    take(lines: Line[]): void {
      if (!isMerged.value) {
        bill.lines = lines
        return
      }
      rows.value = lines
      for (const row of rows.value) follow(row)
    },

    /** Back to the lines, what was typed in the rows is dropped. */
    toggle(): void {
      if (isMerged.value) bill.lines = bill.lines.map((line) => held.get(line.id ?? '') ?? line)
      enter(!isMerged.value)
    },
  }
}

export type ReceivingMode = ReturnType<typeof useReceivingMode>
