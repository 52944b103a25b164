import type { BillLine } from '../lines'
import { openPopup, untilOver } from '@/ui/popups/popups'
import PickerPage from './PickerPage.vue'
import { usePicker, type PickerDefinition } from './usePicker'

/** Lets the user pick goods into a copy of the lines, and returns all of them when he confirms. */
export const pickGoods = <Line extends BillLine>(
  lines: readonly Line[],
  definition: PickerDefinition<Line>,
): Promise<Line[]> =>
  untilOver(async () => {
    const picker = usePicker(lines, definition)
    await openPopup(PickerPage, {
      picker: picker as object as ReturnType<typeof usePicker<BillLine>>,
      definition: definition as object as PickerDefinition<BillLine>,
    })
    return picker.finish()
  })
