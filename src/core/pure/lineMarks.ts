import { fuzzyQueryString } from './values'

/** How the next save treats a line; the client sets this mark. */
export type ChangeType = 'add' | 'edit' | 'del'

export interface MarkedLine {
  id?: unknown
  changeType?: ChangeType
  goodsDTO?: object | null
}

export function addEditItem<Line extends MarkedLine>(lines: Line[], line: Line): void {
  line.changeType = 'add'
  lines.push(line)
}

/**
 * Removes a line. A saved line stays in the list, marked "del", so that the next save
 * deletes it on the server.
 */
export function delEditItem<Line extends MarkedLine>(lines: Line[], line: Line, index: number): void {
  if (line.id) line.changeType = 'del'
  else lines.splice(index, 1)
}

/** Call this for saved lines only: a new line must keep its "add". */
export function editItem(line: MarkedLine): void {
  line.changeType = 'edit'
}

export function replaceItem<Line>(lines: Line[], line: Line, index: number): void {
  lines.splice(index, 1, line)
}

/** Returns the lines that match a search text, without the removed ones. */
export function detailFilter<Line extends MarkedLine>(
  lines: readonly Line[],
  keyword = '',
  fields = 'code,name,pinYin',
  matchesCase = false,
): Line[] {
  const holds = matchesCase
    ? (text: string) => text.includes(keyword)
    : (text: string) => fuzzyQueryString(text, keyword)
  const names = fields.split(',')
  const matches = (line: Line) => {
    const goods = (line.goodsDTO ?? {}) as Record<string, unknown>
    return names.some((name) => holds(String(goods[name] ?? '')))
  }
  return lines.filter((line) => line.changeType !== 'del' && (keyword === '' || matches(line)))
}

/** Whether any line of a warehouse group matches the search text. */
export function storeFilter(group: { details: readonly MarkedLine[] }, keyword?: string): boolean {
  return detailFilter(group.details, keyword).length > 0
}
