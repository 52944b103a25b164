import type { BillResource } from './bill'
import { commonFilters } from './billFilters'
import { stateChanged } from './billStates'
import { billsOf } from './billStore'
import { goods } from './data/goods'
import { suppliers } from './data/partners'
import { billLine, round, sumOf } from './pickLines'
import { isFields, type Call } from './route'
import type { Fields, Line } from './types'
import type { World } from './world'

// Shared by the dispatch of store orders and of requisitions. `sentAmount` is the dispatched amount of a line.

/** A line that waits to be dispatched. */
export function waiting(code: string, busUnitAmount: number, more: Fields = {}, unitName?: string): Fields {
  const line = billLine(code, {}, unitName)
  const { assistUnit, assistUnitRatio } = line.goodsDTO as Fields
  const assistUnitAmount = assistUnit ? Math.ceil(busUnitAmount / Number(assistUnitRatio)) : 0
  return {
    ...line,
    ...{ busUnitAmount, assistUnit, assistUnitAmount },
    ...{ waitAmount: busUnitAmount, sentAmount: 0, priceWithTax: line.taxPrice },
    ...more,
  }
}

const isWaiting = (line: Line) => !line.isOver && Number(line.sentAmount) < Number(line.busUnitAmount)

const dated = ['businessDateStart', 'businessDateEnd']

/** Returns the waiting lines of the requested dates, with the fields of their bills. */
export function waitingLines({ world, fields }: Call, resource: BillResource) {
  const isAsked = (bill: Parameters<(typeof commonFilters)['id']>[0]) =>
    dated.every((name) => !fields[name] || commonFilters[name]?.(bill, String(fields[name])))
  return billsOf(world, resource)
    .filter(isAsked)
    .flatMap(({ details, ...bill }) => details.filter(isWaiting).map((line) => ({ bill, line })))
}

export const linesIn = (body: unknown, key: string): Fields[] =>
  isFields(body) && Array.isArray(body[key]) ? body[key].filter(isFields) : []

function findLines(world: World, resource: BillResource, ids: readonly unknown[]): Line[] {
  const wanted = new Set(ids)
  return billsOf(world, resource).flatMap(({ details }) => details.filter(({ id }) => wanted.has(id)))
}

/**
 * Returns the lines of the rows that a user has ticked; a row with `lineIds` sums up several. Refuses rows of which
 * somebody has dispatched or cancelled something since the client read them.
 */
export const tickedLines = (world: World, resource: BillResource, rows: readonly Fields[]): Line[] =>
  rows.flatMap((row) => {
    const details = findLines(world, resource, [row.lineIds ?? row.id].flat())
    if (!details.every(isWaiting) || sumOf({ details }, 'sentAmount') !== row.sentAmount) throw stateChanged()
    return details
  })

/** Stores the changed fields of lines. */
export function saveLines(world: World, resource: BillResource, sent: readonly Fields[]): void {
  const changed = ['waitAmount', 'assistUnitWaitAmount', 'waitAssistAmount', 'supplierDTO', 'priceWithTax']
  for (const { id, ...fields } of sent) {
    const [line] = findLines(world, resource, [id])
    const edits = Object.entries(fields).filter(([name]) => changed.includes(name))
    Object.assign(line ?? {}, Object.fromEntries(edits))
  }
}

/** Dispatches the waiting amount of each line. With `ends`, the rest is cancelled. */
export function send(lines: readonly Line[], ends = false): void {
  for (const line of lines) {
    line.sentAmount = round(Number(line.sentAmount) + Number(line.waitAmount))
    line.isOver ||= ends
    const rest = round(Number(line.busUnitAmount) - Number(line.sentAmount))
    if (rest > 0) line.waitAmount = rest
  }
}

export function giveUp(lines: readonly Line[], noSendMemo?: unknown): void {
  for (const line of lines) Object.assign(line, { isOver: true, noSendMemo })
}

/** Returns the suppliers of goods with their prices; one has no price. */
export const supplierOffers = (goodsId: unknown) => {
  const price = goods.find(({ id }) => id === goodsId)?.price ?? 1
  return suppliers.map(({ id, name }, index) => ({
    id,
    name,
    priceWithTax: index === 1 ? null : round(price * (1 + index / 10)),
  }))
}
