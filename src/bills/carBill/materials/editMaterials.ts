import { openPopup } from '@/bill-common/popups/popups'
import type { CarHeader, FinishedLine } from '../record'
import MaterialsPage from './MaterialsPage.vue'

/** Shows the materials of finished goods; the line takes them over when they are saved. */
export async function editMaterials(line: FinishedLine, header: CarHeader): Promise<void> {
  line.bomDetail = await openPopup(MaterialsPage, { line, header })
}
