import { deepCopy } from '@/core/pure/records'
import { $qyNative } from '@/device/bridge'
import { refuseLockedAmount, type LineLocks } from '../line-list/lineLocks'
import type { BillLine, House } from '../lines'
import { whileOnTop } from '@/ui/popups/popups'
import { refuse } from '../refuse'

export interface CameraAmount {
  /** In the scanned unit, or in the first one of `units`. */
  amount: number
  /** One for each of `units`, where there are several. */
  amounts?: readonly number[]
  /** The amount takes the place of the one that the line has; otherwise it is added. */
  replaces: boolean
}

/** A unit in which scanned goods are counted, beside others. */
export interface CameraUnit {
  /** "盘点单位：" */
  label: string
  name?: string
}

/** How a family files what the phone's camera has read. */
export interface CameraScan<Line extends BillLine> {
  /** Hold for the line that scanned goods join. */
  locks?: LineLocks<Line>
  /** Asks the server for the goods of a code, in the unit that the code stands for. */
  find(code: string, house: House): Promise<Line | undefined>
  /** The line that scanned goods join; none when they become a new one. */
  lineToJoin(lines: readonly Line[], house: House, scanned: Line): Line | undefined
  /** May refuse the amount: the page then stays as it is. */
  join(lines: Line[], house: House, scanned: Line, amount: CameraAmount): void
  /** "入库仓库：" without it. */
  houseLabel?: string
  /** "数量：" without it. */
  amountLabel?: string
  /** For goods that are counted in several units at once: those of the line that they join, or their own. */
  units?(goods: Line): readonly CameraUnit[]
  /** What the warehouse's lines hold of scanned goods, by label. */
  facts?(lines: readonly Line[], house: House, scanned: Line): Record<string, unknown>
}

/** Has the phone's camera read a code. It may open late, and read one for a page that its user has left. */
export const readCameraCode = (): Promise<string> => whileOnTop($qyNative.barcodeScan())

/** Reads a code and finds its goods. `read` runs in between. */
export async function scanWithCamera<Line extends BillLine>(
  camera: CameraScan<Line>,
  house: House,
  lines: readonly Line[],
  read?: () => void,
): Promise<Line> {
  const code = await readCameraCode()
  read?.()
  return findScanned(code, camera, house, lines)
}

/** The goods of a code that the camera has read. */
export async function findScanned<Line extends BillLine>(
  code: string,
  { find, lineToJoin, locks }: CameraScan<Line>,
  house: House,
  lines: readonly Line[],
): Promise<Line> {
  const scanned = await find(code, house)
  if (!scanned?.goodsDTO) return refuse('当前无此品项!')
  const held = lineToJoin(lines, house, scanned)
  if (held) refuseLockedAmount(locks, held)
  return deepCopy(scanned)
}
