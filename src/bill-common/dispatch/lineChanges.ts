import { readNumber } from '@/core/pure/numbers'
import { markEdited } from '../lines'
import { settleFigures, type DispatchLine, type SecondAmount } from './dispatchLine'

/** What a line says, as texts that can be compared. What belongs together changes together. */
const parts = ['order', 'amounts', 'supplier'] as const
type Told = Record<(typeof parts)[number], string>

/** What the user has changed in lines that others work on, too. */
export function lineChanges<Line extends DispatchLine>(
  second: SecondAmount<Line>,
  figures: readonly (keyof Line & string)[],
) {
  /** Changed lines by their ids. */
  const unsaved = new Map<string, Line>()
  /** What the lines said when they were read. */
  const asRead = new Map<string, Told>()
  /** Lines that the server holds without the amount in their second unit that they show. */
  const completed = new Set<string>()

  const tell = (line: Line): Told => ({
    order: String(line.busUnitAmount),
    amounts: [line.waitAmount, line[second.field]].map(readNumber).join(),
    supplier: [line.supplierDTO?.id, line.priceWithTax].join(),
  })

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
      const mine = tell(held)
      const before = asRead.get(line.id) ?? mine
      asRead.set(line.id, tell(line))
      const { waitAmount, supplierDTO, priceWithTax, changeType, uuid, checked } = held
      const edits = {
        ...(mine.amounts !== before.amounts && { waitAmount, [second.field]: held[second.field] }),
        ...(mine.supplier !== before.supplier && { supplierDTO, priceWithTax }),
      }
      return Object.assign(held, line, { changeType, uuid, checked }, edits)
    },

    /** Whether the user has seen on the held line what the server says of it now: it may have his own changes, too. */
    isSeen(held: Line, line?: Line): boolean {
      if (!line) return false
      const [before, mine, theirs] = [asRead.get(line.id), tell(held), tell(line)]
      return parts.every((part) => [before?.[part], mine[part]].includes(theirs[part]))
    },

    keep(line: Line): void {
      markEdited(line)
      unsaved.set(line.id, line)
    },

    /** The server holds the line as it stands: what others change from now on is news. */
    noteStored: (line: Line) => void asRead.set(line.id, tell(line)),

    /** Forgets changes in lines that don't wait any more, and gives those lines. */
    takeGone(waiting: readonly Line[]): Line[] {
      const ids = new Set(waiting.map(({ id }) => id))
      const gone = [...unsaved.values()].filter(({ id }) => !ids.has(id))
      for (const { id } of gone) unsaved.delete(id)
      return gone
    },
  }
}
