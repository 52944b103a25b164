import { deepCopy } from '@/core/pure/records'
import { markEdited } from '../lines'
import { pick } from '../versions/compare'
import { mergeLine } from '../versions/mergeLine'
import { newsOf } from '../versions/news'
import { tellLines } from '../versions/told'
import { settleFigures, type DispatchLine, type SecondAmount } from './dispatchLine'

/** Keeps track of the user's edits in lines that others work on, too. */
export function lineChanges<Line extends DispatchLine>(
  second: SecondAmount<Line>,
  figures: readonly (keyof Line & string)[],
) {
  /** The edited lines, by id. */
  const unsaved = new Map<string, Line>()
  /** The lines as they were last read, by id. */
  const asRead = new Map<string, Line>()
  /** The lines as they were last sent, by id, until they are read again or known to be stored. */
  const asSent = new Map<string, Line>()
  /** Names of fields that others have changed as well as the user, until he is told. */
  let contested: string[] = []
  /** Ids of lines whose second amount was only filled in here, and isn't stored yet. */
  const completed = new Set<string>()

  const amounts = ['waitAmount', second.field]
  const terms = ['supplierDTO', 'priceWithTax']
  function note(line: Line): void {
    asRead.set(line.id, deepCopy(line))
    asSent.delete(line.id)
  }

  return {
    unsaved,
    isCompleted: ({ id }: Line) => completed.has(id) && !unsaved.has(id),

    /** Rounds and completes a line from the server. */
    settle(line: Line): void {
      const isLacking = !Number(line[second.field])
      settleFigures(line, second, figures)
      if (isLacking && Number(line[second.field])) completed.add(line.id)
      else completed.delete(line.id)
    },

    /** Updates a line on the screen from the server, and keeps the user's edits. */
    follow(held: Line, line: Line): Line {
      const { id } = line
      const versions = { mine: held, theirs: line, read: asRead.get(id) ?? held, sent: asSent.get(id) }
      const merged = mergeLine(versions, { figures: { amounts, terms } })
      const fields = merged.contested
      if (fields.length) contested.push(...tellLines([{ line, fields }], { amounts }))
      note(line)
      const { changeType, uuid, checked } = held
      return Object.assign(held, merged.line, { changeType, uuid, checked })
    },

    isContested: () => contested.length > 0,

    /** Returns what both sides have changed, and forgets it. */
    takeContested(): string[] {
      const names = contested
      contested = []
      return names
    },

    /** Whether the user has seen the line as it is on the server now, apart from his own edits. */
    isSeen(held: Line, line?: Line): boolean {
      const shown = ['busUnitAmount', ...amounts, ...terms]
      const known = [asRead.get(held.id) ?? held, asSent.get(held.id) ?? held, held]
      return line !== undefined && !newsOf(pick(line, shown), known).length
    },

    keep(line: Line): void {
      markEdited(line)
      unsaved.set(line.id, line)
    },

    /** Remembers the line as sent. If the answer is lost, its values on the server are the user's own. */
    noteSent: (line: Line) => void asSent.set(line.id, deepCopy(line)),

    /** Remembers the line as stored, so that later changes by others are noticed. */
    noteStored: note,

    /** Returns edited lines that no longer wait, and forgets their edits. */
    takeGone(waiting: readonly Line[]): Line[] {
      const ids = new Set(waiting.map(({ id }) => id))
      const gone = [...unsaved.values()].filter(({ id }) => !ids.has(id))
      for (const { id } of gone) unsaved.delete(id)
      return gone
    },
  }
}
