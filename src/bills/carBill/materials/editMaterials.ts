import { openPopup } from '@/ui/popups/popups'
import type { Header, Line } from '../record'
import MaterialsPage from './MaterialsPage.vue'

/** Opens the materials of finished goods, and puts them into the line when the user saves them. */
export async function editMaterials(line: Line, header: Header): Promise<void> {
  line.bomDetail = await openPopup(MaterialsPage, { line, header })
}
