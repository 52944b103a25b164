import type { BillLine } from '../lines'
import { openPopup } from '../popups/popups'
import PickerPage from './PickerPage.vue'
import { usePicker, type PickerDefinition } from './usePicker'

/** Lets the user pick goods into a copy of the lines, and gives all of them back on the tick. */
export async function pickGoods<Line extends BillLine>(
  lines: readonly Line[],
  definition: PickerDefinition<Line>,
): Promise<Line[]> {
  const picker = usePicker(lines, definition)
  await openPopup(PickerPage, {
    picker: picker as object as ReturnType<typeof usePicker<BillLine>>,
    definition: definition as object as PickerDefinition<BillLine>,
  })
  return picker.finish()
}
