import { deepCopy } from '@/core/pure/records'
import type { BillLine, House } from '../lines'
import { openPopup, whileOnTop } from '../popups/popups'
import { scanWithCamera, type CameraScan } from './camera'
import CameraPage from './CameraPage.vue'

/** Scans goods into a warehouse with the phone's camera, one after another, and gives all lines back. */
export async function scanIntoHouse<Line extends BillLine>(
  house: House,
  lines: readonly Line[],
  camera: CameraScan<Line>,
): Promise<Line[]> {
  return openPopup(CameraPage, {
    lines: deepCopy([...lines]),
    house,
    first: await whileOnTop(scanWithCamera(camera, house, lines)),
    camera: camera as object as CameraScan<BillLine>,
  }) as Promise<BillLine[]> as Promise<Line[]>
}
