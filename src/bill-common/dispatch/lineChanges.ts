import { deepCopy } from '@/core/pure/records'
import { markEdited } from '../lines'
import { take } from '../versions/compare'
import { mergeLine } from '../versions/mergeLine'
import { newsOf } from '../versions/news'
import { tellLines } from '../versions/told'
import { settleFigures, type DispatchLine, type SecondAmount } from './dispatchLine'

/** What the user has changed in lines that others work on, too. */
export function lineChanges<Line extends DispatchLine>(
  second: SecondAmount<Line>,
  figures: readonly (keyof Line & string)[],
) {
  /** Changed lines by their ids. */
  const unsaved = new Map<string, Line>()
  /** The lines as they were read. */
  const asRead = new Map<string, Line>()
  /** What others have stored of the same that the user has changed, until he has heard of it. */
  let contested: string[] = []
  /** Lines that the server holds without the amount in their second unit that they show. */
  const completed = new Set<string>()

  const amounts = ['waitAmount', second.field]
  const terms = ['supplierDTO', 'priceWithTax']
  const note = (line: Line) => void asRead.set(line.id, deepCopy(line))

  return {
    unsaved,
    isCompleted: ({ id }: Line) => completed.has(id) && !unsaved.has(id),

    /** Rounds and completes a line that arrives. */
    settle(line: Line): void {
      const isLacking = !Number(line[second.field])
      settleFigures(line, second, figures)
      if (isLacking && Number(line[second.field])) completed.add(line.id)
      else completed.delete(line.id)
    },

    /** Shows in a line what the server has now, and beside that what the user has changed in it. */
    follow(held: Line, line: Line): Line {
      const versions = { mine: held, theirs: line, read: asRead.get(line.id) ?? held }
      const merged = mergeLine(versions, { figures: { amounts, terms } })
      const fields = merged.contested
      if (fields.length) contested.push(...tellLines([{ line, fields }], { amounts }))
      note(line)
      const { changeType, uuid, checked } = held
      return Object.assign(held, merged.line, { changeType, uuid, checked })
    },

    /** Gives what others have stored of the same, once. */
    takeContested(): string[] {
      const names = contested
      contested = []
      return names
    },

    /** Whether the user has seen on the held line what the server says of it now: it may have his own changes, too. */
    isSeen(held: Line, line?: Line): boolean {
      const shown = ['busUnitAmount', ...amounts, ...terms]
      return line !== undefined && !newsOf(take(line, shown), [asRead.get(line.id) ?? held, held]).length
    },

    keep(line: Line): void {
      markEdited(line)
      unsaved.set(line.id, line)
    },

    /** The server holds the line as it stands: what others change from now on is news. */
    noteStored: note,

    /** Forgets changes in lines that don't wait any more, and gives those lines. */
    takeGone(waiting: readonly Line[]): Line[] {
      const ids = new Set(waiting.map(({ id }) => id))
      const gone = [...unsaved.values()].filter(({ id }) => !ids.has(id))
      for (const { id } of gone) unsaved.delete(id)
      return gone
    },
  }
}
