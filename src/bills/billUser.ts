import { toFixedParseNumber } from '@/core/pure/numbers'
import { store } from '@/core/state/store'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import type { Family } from '@/bill-common/family'
import type { AmountRow, CellDefinition } from '@/bill-common/line-list/cell'
import { liveLines, type BillLine } from '@/bill-common/lines'
import { sheet } from '@/bill-common/popups/choices'
import { openPopups } from '@/bill-common/popups/popups'
import { readField } from '@/bill-common/rows/fieldPlace'
import type { Row } from '@/bill-common/rows/rows'
import { useBillEditor } from '@/bill-common/useBillEditor'
import type { Bill as DistributionInBill } from './unifyOrder/record'
import { useReceivingMode } from './unifyOrder/useReceivingMode'

// For tests of all families: bills as their screens show them, and a user who answers what these open.

export type Line = BillLine & Record<string, unknown>
export type Popup = (typeof openPopups)[number]
/** What a screen says, by label. */
export type Said = Record<string, unknown>

const contents = import.meta.glob<Record<string, unknown>>('./*/content.ts', { eager: true })
const families = import.meta.glob<Record<string, unknown>>('./*/family.ts', { eager: true })

/** The families whose bills show lines, by their folders. */
export const shownFamilies = Object.keys(contents).map((path) => path.split('/')[1] ?? '')

export const familyOf = (name: string) =>
  Object.values(families[`./${name}/family.ts`] ?? {}).find(
    (made): made is Family<object, Line> => typeof made === 'object' && !!made && 'isEditable' in made,
  ) as Family<object, Line>

export type Screen = Awaited<ReturnType<typeof openBill>>

/** The bill as a screen shows it that has just been opened. */
export async function openBill(name: string, { id = 'bill', isMerged = false } = {}) {
  const bill = useBillEditor(familyOf(name), id)
  await bill.read()
  const mode = useReceivingMode(bill as object as DistributionInBill)
  mode.enter(isMerged)
  /** Whatever a family's content wants to know beside the bill. */
  const known = { ...mode, store: () => {}, stored: [], left: [] }
  const contentOf = contents[`./${name}/content.ts`]?.contentOf as (
    ...known: unknown[]
  ) => ContentDefinition<object, Line>
  const content = contentOf(bill, known)
  return { bill, content, lines: () => liveLines((content.lines?.() ?? bill.lines) as Line[]) }
}

/** Waits for what a tap does, while the user answers what it asks. Declines are answers too. */
export async function settle(work: () => unknown, user: (popup?: Popup) => unknown): Promise<void> {
  let isDone = false
  const end = Promise.resolve()
    .then(work)
    .then(
      () => (isDone = true),
      () => (isDone = true),
    )
  for (let turn = 0; turn < 400 && !isDone; turn += 1) {
    const popup = sheet.shown ? undefined : openPopups.pop()
    if (sheet.shown || popup) await user(popup)
    // Requests take their time.
    await (turn % 10 === 9 ? new Promise((resolve) => setTimeout(resolve)) : null)
  }
  if (!isDone) throw new Error('nobody answers')
  await end
}

export const sayRow = (row: AmountRow<Line> | Extract<Row<Line>, { kind: 'number' }>, line: Line) => {
  const value = readField(line, row)
  return row.rounds ? toFixedParseNumber(value, store.sysPointSize) : Number(value)
}

/** What a line's cell says. */
export const sayCell = ({ rows }: CellDefinition<Line>, line: Line): Said =>
  Object.fromEntries(
    rows
      .filter(({ shown }) => shown?.(line) ?? true)
      .map((row) =>
        'field' in row ? [row.label || row.field, sayRow(row, line)] : [row.label, row.text(line)],
      ),
  )

/** All that the cell of each line and its editor say. */
export async function sayLines({ content: { cell }, lines }: Screen): Promise<Said[]> {
  const said: Said[] = []
  for (const line of lines()) {
    const ofLine = sayCell(cell, line)
    await settle(
      () => cell.edit?.(line),
      (popup) => {
        const { line: copy, rows } = popup?.props as { line: Line; rows: Row<Line>[] }
        for (const row of rows) {
          if (!(row.shown?.(copy) ?? true)) continue
          if (row.kind === 'number') ofLine[row.label || row.field] = sayRow(row, copy)
          if (row.kind === 'show') ofLine[row.label] = row.text?.(copy)
        }
        popup?.decline()
      },
    )
    said.push(ofLine)
  }
  return said
}
