import { readNumber, toFixedParseNumber } from '@/core/pure/numbers'
import { deepCopy, takeContent } from '@/core/pure/records'
import { store } from '@/core/state/store'
import type { ContentDefinition } from '@/bill-common/BillContent.vue'
import type { Family } from '@/bill-common/family'
import type { AmountRow, CellDefinition } from '@/bill-common/line-list/cell'
import { liveLines, type BillLine } from '@/bill-common/lines'
import { sheet } from '@/ui/popups/choices'
import { openPopups } from '@/ui/popups/popups'
import { readField } from '@/ui/rows/fieldPlace'
import { checkNumbers, type Row } from '@/ui/rows/rows'
import { useBillEditor } from '@/bill-common/useBillEditor'
import type { Bill as DistributionInBill } from '../unifyOrder/record'
import { useReceivingMode } from '../unifyOrder/useReceivingMode'

// Opens bills the way their screens do, and simulates a user who answers popups. For tests that cover all families.

export type Line = BillLine & Record<string, unknown>
export type Popup = (typeof openPopups)[number]
/** The texts and figures that a screen shows, by label. */
export type Said = Record<string, unknown>

const contents = import.meta.glob<Record<string, unknown>>('../*/content.ts', { eager: true })
const families = import.meta.glob<Record<string, unknown>>('../*/family.ts', { eager: true })

/** The folder names of the families whose bills show lines. */
export const shownFamilies = Object.keys(contents).map((path) => path.split('/')[1] ?? '')

export const familyOf = (name: string) =>
  Object.values(families[`../${name}/family.ts`] ?? {}).find(
    (made): made is Family<object, Line> => typeof made === 'object' && !!made && 'isEditable' in made,
  ) as Family<object, Line>

export type Screen = Awaited<ReturnType<typeof openBill>>

/** Reads a bill and returns it with its screen's content, as if the screen had just been opened. */
export async function openBill(name: string, { id = 'bill', isMerged = false } = {}) {
  const bill = useBillEditor(familyOf(name), id)
  await bill.read()
  const mode = useReceivingMode(bill as object as DistributionInBill)
  mode.enter(isMerged)
  /** Second arguments that some families' `contentOf` needs. */
  const known = { ...mode, save: () => {}, saved: [], left: [] }
  const contentOf = contents[`../${name}/content.ts`]?.contentOf as (
    ...known: unknown[]
  ) => ContentDefinition<object, Line>
  const content = contentOf(bill, known)
  return { bill, content, lines: () => liveLines((content.lines?.() ?? bill.lines) as Line[]) }
}

/** Runs `work` while `user` answers each popup that it opens. Declined popups don't fail the test. */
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
    // Gives pending requests time to finish.
    await (turn % 10 === 9 ? new Promise((resolve) => setTimeout(resolve)) : null)
  }
  if (!isDone) throw new Error('nobody answers')
  await end
}

/** Hands over a popup's answer. If that is refused, the user goes back. Returns whether it was taken. */
export async function hand(popup: Popup, value: unknown, user: (popup?: Popup) => unknown): Promise<boolean> {
  let isTaken = false
  await settle(async () => {
    popup.answer(popup.take ? await popup.take(value) : value)
    isTaken = true
  }, user)
  if (!isTaken) popup.decline()
  return isTaken
}

/** Edits a line in its open editor, and presses "保存". If that is refused, the user undoes the edit, and goes back. */
export async function saveEdit(
  popup: Popup,
  edit: (line: Line, rows: readonly Row<Line>[]) => unknown,
): Promise<void> {
  const { line, rows, check, save } = popup.props as {
    line: Line
    rows: Row<Line>[]
    check?(): unknown
    save?(): unknown
  }
  const before = deepCopy(line)
  await edit(line, rows)
  try {
    await checkNumbers(line, before, rows)
    await check?.()
    await save?.()
    popup.answer(undefined)
  } catch {
    takeContent(line, before)
    popup.decline()
  }
}

const sayRow = (row: AmountRow<Line> | Extract<Row<Line>, { kind: 'number' }>, line: Line) => {
  const value = readField(line, row)
  return row.rounds ? toFixedParseNumber(value, store.sysPointSize) : Number(value)
}

/** Returns the labels and values that a line's cell shows. */
export const sayCell = ({ rows }: CellDefinition<Line>, line: Line): Said =>
  Object.fromEntries(
    rows
      .filter(({ shown }) => shown?.(line) ?? true)
      .map((row) =>
        'field' in row ? [row.label || row.field, sayRow(row, line)] : [row.label, row.text(line)],
      ),
  )

/** Returns what the cell and the editor of each line show. */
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

/** The fields in which lines keep their amount. */
export const amountFields = ['busUnitAmount', 'busUnitInAmount', 'busUnitOutAmount', 'factCount']

/** Moneys that are a price times the amount, each with that price. */
const priced = [
  ['inMoney', 'price'],
  ['inMoneyWithTax', 'taxPrice'],
  ['sendMoney', 'price'],
  ['sendMoneyWithTax', 'taxPrice'],
  ['money', 'price'],
  ['moneyWithTax', 'taxPrice'],
  ['consultMoney', 'consultPrice'],
  ['consultMoneyWithTax', 'consultTaxPrice'],
  ['factMoney', 'price'],
  ['outMoney', 'price'],
  ['outMoneyWithTax', 'taxPrice'],
] as const

/** Returns a message for each money of a family's line that differs from price × amount. */
export function wrongMoneys(name: string, line: Line): string[] {
  const { amounts = [], terms = [] } = familyOf(name).figures ?? {}
  const field = amountFields.find((one) => amounts.includes(one))
  if (!field) return []
  const amount = readNumber(line[field])
  // Some goods are paid for by the amount in the decimals of moneys.
  const counts = [amount, toFixedParseNumber(amount, store.sysMoneyPointSize)]
  // A price calculated from a money is rounded, so the product may be slightly off.
  const digits = Math.min(store.sysPointSize, store.sysMoneyPointSize)
  const leeway = (0.5 / 10 ** digits) * (amount + 1) * 1.001
  return priced.flatMap(([money, price]) => {
    if (!terms.includes(money) || !terms.includes(price) || line[money] == null || line[price] == null)
      return []
    const due = (count: number) => (line.giftFlag ? 0 : count * readNumber(line[price]))
    const isRight = counts.some((count) => Math.abs(readNumber(line[money]) - due(count)) <= leeway)
    return isRight ? [] : [`${line.goodsDTO?.name} ${money} ${line[money]} is not ${amount} × ${line[price]}`]
  })
}
