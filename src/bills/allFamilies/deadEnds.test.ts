import { expect, it, vi } from 'vitest'
import { isOffered, type ActionRow } from '@/bill-common/actions'
import type { usePicker, PickerDefinition } from '@/bill-common/goods-picker/usePicker'
import type { J4Family } from '@/bill-common/j4/j4Family'
import { j4Actions } from '@/bill-common/j4/j4Actions'
import type { J4Header } from '@/bill-common/j4/j4Header'
import { isUnitFixed, type CellDefinition } from '@/bill-common/line-list/cell'
import type { LineIcon } from '@/bill-common/line-list/LineList.vue'
import type { HouseEditorOptions } from '@/bill-common/line-list/linePopups'
import type { AnyBill } from '@/bill-common/useBillEditor'
import type { Row } from '@/ui/rows/rows'
import { familyOf, openBill, settle, shownFamilies, type Line, type Popup, type Screen } from './billUser'

// A user can save all that he can change, in each state of a bill, and whichever right he lacks. Popups let him do
// nothing that he may not do in the bill itself; only counts have a right of their own.

const user = vi.hoisted(() => ({ lacks: '', asked: new Set<string>(), bill: {} as object }))
vi.mock('@/core/state/auth', () => ({
  $qyAuth: (right: string) => user.asked.add(right) && right !== user.lacks,
  $qySysAuth: () => true,
}))
vi.mock('@/server/http', async (original) => {
  const answer = new Proxy({}, { get: (_answer, key) => (key === 'then' ? undefined : [{ ...user.bill }]) })
  const request = () => Promise.resolve(answer)
  return {
    ...(await original<object>()),
    $qyHttp: { requestGet: request, requestPost: request, requestPut: request, requestDel: request },
  }
})
vi.mock('vant', async (original) => ({
  ...(await original<object>()),
  showDialog: () => Promise.resolve(),
}))

const files = import.meta.glob<{ actions?: unknown }>('../*/actions.ts', { eager: true })

/** The buttons that store what can be changed, where "保存" isn't the only one. They do so only for users who may save. */
const storing: Partial<Record<string, RegExp>> = {
  stockQuotation: /^(保存|审核)/,
  stockOrder: /^(保存|审批)/,
}

function storingRows(name: string): ActionRow<AnyBill>[] {
  const made = files[`../${name}/actions.ts`]?.actions
  const mode = Object.assign(() => ({ isMerged: () => false }), { mayAudit: true })
  const rows = typeof made === 'function' ? (made(mode) as unknown) : made
  const usual = () => [j4Actions(familyOf(name) as J4Family<J4Header, Line>).save]
  return ((rows ?? usual()) as ActionRow<AnyBill>[]).filter(({ text }) =>
    (storing[name] ?? /^保存/).test(text),
  )
}

/** The parts of a bill's state, each with its usual value first. */
const cloudParts = [
  ['4', '1', '2', '3'].map((billStateFlag) => ({ billStateFlag })),
  ['0', '1', '2', '3'].map((weightState) => ({ weightState })),
  ['0', '1'].map((sortingState) => ({ sortingState })),
  ['0', '1'].map((history) => ({ history })),
]
const j4Parts = [
  [0, 1].map((state) => ({ billState: state, planState: state })),
  [0, 1, 2, 3].map((weightState) => ({ weightState })),
  [...['-1', '0', '1', '-2', '-3'].map((progress) => ({ progress })), { progress: '1', viewState: '1' }],
  [1, 10].map((autoType) => ({ autoType })),
  [0, 2].map((stockType) => ({ stockType })),
  ['0', '1', '3'].map((ediInteractionFlag) => ({ ediInteractionFlag })),
]

/** Returns the usual state of a bill, and those that differ from it in at most so many parts. */
function statesOf(name: string, most: number): object[] {
  let found = [{ state: { viewState: '0' } as object, left: most }]
  for (const [usual, ...others] of 'operations' in familyOf(name) ? cloudParts : j4Parts) {
    found = found.flatMap(({ state, left }) => [
      { state: { ...state, ...usual }, left },
      ...(left ? others : []).map((other) => ({ state: { ...state, ...other }, left: left - 1 })),
    ])
  }
  return found.map(({ state }) => state)
}

const place = { id: 'h', name: 'kitchen' }
const places = `shopDTO supplierDTO rdcDTO inShopDTO outShopDTO houseDTO inHouseDTO outHouseDTO shopHouseDTO
  departmentDTO subjectDTO businessTypeDTO customerDTO inStore outStore`
const complete = {
  ...Object.fromEntries(places.split(/\s+/).map((name) => [name, place])),
  ...{ businessDate: 1, arriveDate: 1, quotationDate: 1 },
}
const counted = { busUnitAmount: 1, busUnitInAmount: 1, busUnitOutAmount: 1, factCount: 1 }
const goods = { goodsDTO: { id: 'g', name: 'rice' }, unitDTO: { id: 'u', value: 1 } }

async function open(name: string, lacks = ''): Promise<Screen> {
  user.lacks = lacks
  const details = [{ ...complete, ...goods, ...counted, id: 'line' }]
  user.bill = { ...complete, id: 'bill', details, finishDetail: details }
  const screen = await openBill(name)
  screen.bill.needsApproval = true
  return screen
}

interface Props {
  disabled?: boolean
  canDelete?: boolean
  cell?: CellDefinition<Line>
  rows?: Row<Line>[]
  lines?: Line[]
  options?: HouseEditorOptions<Line>
  definition?: PickerDefinition<Line>
  picker?: ReturnType<typeof usePicker<Line>>
}

/** Returns whether a tap opens a page in which something can be changed. */
async function opens(tap: () => unknown): Promise<boolean> {
  let isOpen = false
  await settle(tap, (popup?: Popup) => {
    isOpen = !(popup?.props as Props | undefined)?.disabled
    popup?.decline()
  })
  return isOpen
}

/** Returns which parts of a bill can be changed. */
async function partsOf({ bill, content, lines }: Screen) {
  const search = content.icons().find(({ icon }) => icon === 'search')
  return {
    header: content.isHeaderOpen?.() ?? bill.isEditable('header'),
    lines: bill.isEditable(),
    editor: Boolean(content.cell.edit) && (await opens(() => content.cell.edit?.(lines()[0] as Line))),
    search: Boolean(search) && (await opens(() => search?.tap())),
  }
}

/** Returns the parts of a bill that can be changed, by the states in which no button stores them. */
async function findDeadEnds(name: string, most: number, lacks?: string): Promise<object[]> {
  const screen = await open(name, lacks)
  const { bill } = screen
  const rows = storingRows(name)
  const found: object[] = []
  for (const state of statesOf(name, most)) {
    Object.assign(bill.header, state)
    if (bill.family.can('save') && rows.some((row) => isOffered(bill as object as AnyBill, row))) continue
    const parts = await partsOf(screen)
    if (Object.values(parts).includes(true)) found.push({ lacks, ...state, ...parts })
  }
  return found
}

/** Returns what can be done with a line in its cell. */
const actsInCell = ({ rows }: CellDefinition<Line>, line: Line): string[] =>
  rows.flatMap((row) => {
    if (!(row.shown?.(line) ?? true)) return []
    if (!('field' in row)) return row.tap ? [row.label] : []
    return [
      ...(row.locked?.(line) ? [] : [row.field]),
      ...(row.changeUnit && !isUnitFixed(row, line) ? ['unit'] : []),
    ]
  })

function actsInPopup({ disabled, canDelete, cell, rows = [], ...more }: Props, line: Line): string[] {
  const { options, definition, picker } = more
  if (disabled) return []
  const acts = canDelete || options?.canDelete ? ['delete'] : []
  if (cell?.rows) acts.push(...actsInCell(cell, line))
  for (const row of rows) {
    if (row.kind !== 'own' && (row.shown?.(line) ?? true) && !row.disabled?.(line)) acts.push(row.label)
  }
  // Some pickers only add goods.
  if (!definition || !picker?.picks().length) return acts
  if (definition.mayDelete() && !definition.locks?.removal?.(line)) acts.push('delete')
  if (!definition.locks?.amount?.(line)) acts.push(definition.amount)
  if (definition.changeUnit && !definition.fixedUnits) acts.push('unit')
  return acts
}

/** Returns what can be done with a line in the popups that a tap opens. */
async function actsBehind(tap: () => unknown, line: Line): Promise<string[]> {
  const acts: string[] = []
  await settle(tap, async (popup?: Popup) => {
    const props = (popup?.props ?? {}) as Props
    acts.push(...actsInPopup(props, line))
    const { cell, options, lines = [] } = props
    if (cell?.edit) acts.push(...(await actsBehind(() => cell.edit?.(line), line)))
    if (options?.cell && !options.fill) return popup?.answer({ house: place, lines })
    void options?.fill?.(place, lines).catch(() => {})
    popup?.decline()
  })
  return acts
}

/** The origin of the bills that take the most changes, by family. */
const madeByHand: Partial<Record<string, object>> = {
  distributionOutBill4cld: { createWay: 0 },
  salesOutBill4cld: { createWay: 0 },
  stockInBill4cld: { createWay: 28 },
  stockOrderBill4cld: { createWay: 3 },
  unifyOrder: { autoType: 0 },
}

/** Returns what can be done with a line, in the bill itself and behind each icon. */
async function roadsOf(name: string, lacks?: string, state?: object) {
  const { bill, content, lines } = await open(name, lacks)
  Object.assign(bill.header, ...statesOf(name, 0), madeByHand[name], state)
  const line = lines()[0] as Line
  const { cell } = content
  const inBill = bill.isEditable() ? actsInCell(cell, line) : []
  if (bill.isEditable() && content.canDelete()) inBill.push('delete')
  if (cell.edit) inBill.push(...(await actsBehind(() => cell.edit?.(line), line)))
  const others: Record<string, string[]> = {}
  for (const { label, shown, tap } of content.icons() as (LineIcon & { shown?: boolean })[]) {
    if (shown ?? true) others[label] = await actsBehind(tap, line)
  }
  return { inBill, others }
}

it.each(shownFamilies)('%s', async (name) => {
  user.asked.clear()
  const found = await findDeadEnds(name, 2)
  const { inBill } = await roadsOf(name)
  for (const right of [...user.asked]) {
    found.push(...(await findDeadEnds(name, 1, right)))
    const without = await roadsOf(name, right)
    const guarded = inBill.filter((act) => !without.inBill.includes(act))
    for (const [road, acts] of Object.entries(without.others)) {
      const unguarded = acts.filter((act) => guarded.includes(act))
      if (unguarded.length) found.push({ road, unguarded, lacks: right })
    }
  }
  expect(found).toEqual([])
})

it.each([
  ['shopReturnBill', { weightState: 1 }, 'editor search'],
  ['stockInBill', { progress: '-3' }, 'header lines'],
  ['sendOrder', { progress: '-3' }, 'lines editor search'],
  ['stockQuotation', { progress: '-1', ediInteractionFlag: '2' }, 'header editor search'],
  ['stockOrder', { progress: '1', viewState: '1' }, 'header lines editor search'],
  ['distributionOutBill4cld', { sortingState: '1' }, 'editor search'],
])('%s with %j is still open in %s', async (name, state, expected) => {
  const screen = await open(name)
  Object.assign(screen.bill.header, ...statesOf(name, 0), state)
  const parts = Object.entries(await partsOf(screen))
  expect(parts.flatMap(([part, isOpen]) => (isOpen ? [part] : [])).join(' ')).toBe(expected)
})

it('lets the search of a quotation change as much as its list while the suppliers work on it', async () => {
  const { inBill, others } = await roadsOf('stockQuotation', '', { ediInteractionFlag: '2' })
  expect(others.搜索品项).toEqual(inBill)
})
