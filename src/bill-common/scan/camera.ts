import { deepCopy } from '@/core/pure/records'
import { $qyNative } from '@/device/bridge'
import { refuseLockedAmount, type LineLocks } from '../line-list/lineLocks'
import type { BillLine, House } from '../lines'
import { whileOnTop } from '@/ui/popups/popups'
import { refuse } from '../refuse'

export interface CameraAmount {
  /** In the scanned unit, or in the first of `units`. */
  amount: number
  /** An amount for each of `units`, if there are several. */
  amounts?: readonly number[]
  /** The amount replaces the line's own; otherwise it is added. */
  replaces: boolean
}

/** A unit in which scanned goods are counted, beside others. */
export interface CameraUnit {
  /** The unit's label, such as "盘点单位：". */
  label: string
  name?: string
}

/** How a family handles goods that the phone's camera has scanned. */
export interface CameraScan<Line extends BillLine> {
  /** Apply to the line that scanned goods join. */
  locks?: LineLocks<Line>
  /** Asks the server for the goods of a code, in the unit that the code stands for. */
  find(code: string, house: House): Promise<Line | undefined>
  /** Returns the line that scanned goods join; undefined if they become a new one. */
  lineToJoin(lines: readonly Line[], house: House, scanned: Line): Line | undefined
  /** Adds the goods to the lines. When it refuses the amount, the page stays as it is. */
  join(lines: Line[], house: House, scanned: Line, amount: CameraAmount): void
  /** "入库仓库：" by default. */
  houseLabel?: string
  /** "数量：" by default. */
  amountLabel?: string
  /** Returns the units of goods that are counted in several. `goods`: the line that they join, or the scanned one. */
  units?(goods: Line): readonly CameraUnit[]
  /** Returns what the warehouse has of the scanned goods, by label. */
  facts?(lines: readonly Line[], house: House, scanned: Line): Record<string, unknown>
}

/** Reads a code with the phone's camera. It is dropped if the user has left the page meanwhile. */
export const readCameraCode = (): Promise<string> => whileOnTop($qyNative.barcodeScan())

/** Reads a code, runs `read`, and finds the code's goods. */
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

/** Finds the goods of a code. Refuses them if the line that they would join is locked. */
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
