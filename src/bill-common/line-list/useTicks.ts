import { computed, type Ref } from 'vue'
import { isLive, type BillLine } from '../lines'

export interface TickedLine extends BillLine {
  checked?: boolean
}

/**
 * Removes the ticks from lines. Imported lines are only ticked in the bill's line search, where the user can
 * delete a wrong import at once.
 */
export function withoutTicks<Line extends TickedLine>(lines: Line[]): Line[] {
  for (const line of lines) delete line.checked
  return lines
}

/**
 * Handles the ticks of lines. They remain when a search hides the lines. With `unticksHidden`, the button that
 * clears all ticks also clears the hidden ones.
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
