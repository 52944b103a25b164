import { deepCopy } from '@/core/pure/records'
import { $qyNative } from '@/device/bridge'
import { refuseLockedAmount, type LineLocks } from '../line-list/lineLocks'
import type { BillLine, House } from '../lines'
import { refuse } from '../refuse'

export interface CameraAmount {
  /** In the scanned unit. */
  amount: number
  /** The amount takes the place of the one that the line has; otherwise it is added. */
  replaces: boolean
}

/** How a family files what the phone's camera has read. */
export interface CameraScan<Line extends BillLine> {
  /** Hold for the line that scanned goods join. */
  locks?: LineLocks<Line>
  /** Asks the server for the goods of a code, in the unit that the code stands for. */
  find(code: string, house: House): PromiseLike<Line | undefined>
  /** The line that scanned goods join; none when they become a new one. */
  lineToJoin(lines: readonly Line[], house: House, scanned: Line): Line | undefined
  /** May refuse the amount: the page then stays as it is. */
  join(lines: Line[], house: House, scanned: Line, amount: CameraAmount): void
  /** "数量：" without it. */
  amountLabel?: string
  /** What the warehouse's lines hold of scanned goods, by label. */
  facts?(lines: readonly Line[], house: House, scanned: Line): Record<string, unknown>
}

/** Reads a code and finds its goods. `read` runs in between. */
export async function scanWithCamera<Line extends BillLine>(
  { find, lineToJoin, locks }: CameraScan<Line>,
  house: House,
  lines: readonly Line[],
  read?: () => void,
): Promise<Line> {
  const code = await $qyNative.barcodeScan()
  read?.()
  const scanned = await find(code, house)
  if (!scanned) return refuse('当前无此品项!')
  const held = lineToJoin(lines, house, scanned)
  if (held) refuseLockedAmount(locks, held)
  return deepCopy(scanned)
}
