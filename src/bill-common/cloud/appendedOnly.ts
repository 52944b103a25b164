import type { LineLocks } from '../line-list/lineLocks'

/** Locks for bills that were made from others: only lines that the user has added can be deleted. */
export const appendedOnly = <Line>(cameWithBill: (line: Line) => unknown): LineLocks<Line> => ({
  removal: (line) => Boolean(cameWithBill(line)) && '非追加品项不能删除',
  inDialog: true,
})
