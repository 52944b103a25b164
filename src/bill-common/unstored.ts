import { sameRecord } from '@/core/pure/records'
import { isLive, type BillLine } from './lines'

/** A bill at one moment; its lines have the same keys at all moments between two readings. */
export interface Content {
  header: object
  lines: readonly BillLine[]
}

const changedFields = (before: object = {}, after: object) =>
  Object.keys(after).filter((field) => {
    const values = [before, after].map((record) => (record as Record<string, unknown>)[field])
    return field !== 'changeType' && !sameRecord(values[0], values[1])
  })

function changedLines(before: Content, after: Content): BillLine[] {
  const known = new Map(before.lines.map((line) => [line.uuid, line]))
  const kept = new Set(after.lines.map(({ uuid }) => uuid))
  return [
    ...after.lines.filter((line) => !sameRecord(known.get(line.uuid), line)),
    ...before.lines.filter(({ uuid }) => !kept.has(uuid)),
  ]
}

/** Whether the server's bill shows anything of what was sent, against the bill as it was read before. */
function hasArrived(read: Content, sent: Content, stored: Content): boolean {
  const find = ({ lines }: Content, { id }: BillLine) => lines.find((line) => line.id === id)
  const tookOver = (before: object, after: object, now: object) => {
    const typed = changedFields(before, after)
    return changedFields(before, now).some((field) => typed.includes(field))
  }
  return (
    tookOver(read.header, sent.header, stored.header) ||
    changedLines(read, sent).some((line) => {
      if (!line.id) return stored.lines.some((held) => !find(read, held))
      const held = find(stored, line)
      return held && isLive(line) ? tookOver(find(read, line) ?? {}, line, held) : !held
    })
  )
}

/**
 * What the user has changed and the server doesn't have: names of goods, and "单据信息" for the header. `read`
 * is the bill as it came, `sent` as it was sent without an answer, `now` as it stands on the screen, and
 * `stored` what the server turns out to have.
 */
export function unstoredNames(read: Content, sent: Content, now: Content, stored: Content): string[] {
  const base = hasArrived(read, sent, stored) ? sent : read
  const lines = changedLines(base, now).map(({ goodsDTO }) => goodsDTO?.name ?? '品项')
  const header = changedFields(base.header, now.header).length ? ['单据信息'] : []
  return [...new Set([...header, ...lines])]
}
