import { Stopped, showAlert } from '@/ui/messages'
import { refuse } from '../refuse'

/**
 * What has to stay as it is in a line, on every road: cell, picker, line search, warehouse editor, scans,
 * counts and bulk deletion. A family writes it down once, and gives it to its cell, picker and camera.
 */
export interface LineLocks<Line> {
  /** The amount may not be changed. A text says why. */
  amount?(line: Line): boolean | string | undefined
  /** Why the line may not be deleted. */
  removal?(line: Line): string | false | undefined
  /** The reason stands in a dialog, not in a toast. */
  inDialog?: boolean
}

/** For whatever changes an amount without the user's fingers in its field. */
export function refuseLockedAmount<Line>(locks: LineLocks<Line> | undefined, line: Line): void {
  const reason = locks?.amount?.(line)
  if (reason) refuse(reason === true ? '该品项数量不能修改!' : reason)
}

/** Before lines are deleted: one that has to stay keeps all of them, so that nobody misses the reason. */
export async function refuseRemoval<Line>(
  locks: LineLocks<Line> | undefined,
  lines: readonly Line[],
): Promise<void> {
  const [reason] = lines.flatMap((line) => locks?.removal?.(line) || [])
  if (!reason) return
  if (!locks?.inDialog) refuse(reason)
  await showAlert({ message: reason })
  throw new Stopped()
}
