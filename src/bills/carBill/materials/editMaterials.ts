import { openPopup } from '@/bill-common/popups/popups'
import type { Header, Line } from '../record'
import MaterialsPage from './MaterialsPage.vue'

/** Shows the materials of finished goods; the line takes them over when they are saved. */
export async function editMaterials(line: Line, header: Header): Promise<void> {
  line.bomDetail = await openPopup(MaterialsPage, { line, header })
}
