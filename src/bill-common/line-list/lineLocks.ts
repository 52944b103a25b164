import { Stopped, showAlert } from '@/ui/messages'
import { refuse } from '../refuse'

/**
 * Locks on a line. They apply everywhere: in cells, pickers, the line search, the warehouse editor, scans, counts
 * and bulk deletion. A family writes them once, and gives them to its cell, picker and camera.
 */
export interface LineLocks<Line> {
  /** Whether the amount is locked. A text is the reason that the user sees. */
  amount?(line: Line): boolean | string | undefined
  /** Returns why the line can't be deleted. */
  removal?(line: Line): string | false | undefined
  /** Shows the reason in a dialog instead of a toast. */
  inDialog?: boolean
}

/** Refuses to change a locked amount. For code that changes amounts without the user typing them in their field. */
export function refuseLockedAmount<Line>(locks: LineLocks<Line> | undefined, line: Line): void {
  const reason = locks?.amount?.(line)
  if (reason) refuse(reason === true ? '该品项数量不能修改!' : reason)
}

/** Refuses to delete lines if one is locked. None is deleted then, so that the user doesn't miss the reason. */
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
