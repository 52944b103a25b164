import { computed, type Ref } from 'vue'
import { isLive, type BillLine } from '../lines'

export interface TickedLine extends BillLine {
  checked?: boolean
}

/**
 * Imported lines come to a bill with their ticks, so that its line search can remove a wrong import at once. Here
 * they go, for all else.
 */
export function withoutTicks<Line extends TickedLine>(lines: Line[]): Line[] {
  for (const line of lines) delete line.checked
  return lines
}

/**
 * The lines that the user ticks. A tick outlasts a search that hides its line, and with `unticksHidden` the
 * button that takes all ticks back reaches those lines too.
 */
export function useTicks(
  lines: Ref<TickedLine[]>,
  shown: Ref<readonly TickedLine[]>,
  { unticksHidden = false } = {},
) {
  const allTicked = computed(() => shown.value.length > 0 && shown.value.every(({ checked }) => checked))

  return {
    allTicked,
    tickAll(): void {
      const checked = !allTicked.value
      for (const line of checked || !unticksHidden ? shown.value : lines.value) line.checked = checked
    },
    tickedLines: () => lines.value.filter((line) => isLive(line) && line.checked),
  }
}
