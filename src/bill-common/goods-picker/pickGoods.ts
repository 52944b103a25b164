import type { BillLine } from '../lines'
import { openPopup } from '../popups/popups'
import PickerPage from './PickerPage.vue'
import { usePicker, type PickerDefinition } from './usePicker'

/** Lets the user pick goods into a copy of the lines, and gives all of them back on the tick. */
export async function pickGoods<Line extends BillLine>(
  lines: readonly Line[],
  definition: PickerDefinition<Line>,
): Promise<Line[]> {
  const { title = '选择品项', amount } = definition
  const picker = usePicker(lines, definition)
  await openPopup(PickerPage, {
    picker: picker as object as ReturnType<typeof usePicker<BillLine>>,
    title,
    amount,
  })
  return picker.finish()
}
