import type { BillLine, House } from '../lines'
import { openDraft } from '../line-list/openDraft'
import { whileOnTop } from '@/ui/popups/popups'
import { findScanned, scanWithCamera, type CameraScan } from './camera'
import CameraPage from './CameraPage.vue'

/**
 * Scans goods into a warehouse with the phone's camera, one after another, and returns all lines. `code`: a first
 * code that was already read.
 */
export async function scanIntoHouse<Line extends BillLine>(
  house: House,
  lines: readonly Line[],
  camera: CameraScan<Line>,
  code?: string,
): Promise<Line[]> {
  const first =
    code === undefined ? scanWithCamera(camera, house, lines) : findScanned(code, camera, house, lines)
  return openDraft(CameraPage, lines, { house, first: await whileOnTop(first), camera })
}
