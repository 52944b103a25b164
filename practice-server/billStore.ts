import type { BillResource } from './bill'
import { now, toSecond } from './clock'
import { goods } from './data/goods'
import { approvalBusinessTypeId } from './data/terms'
import { isFields, Refusal, type Call } from './route'
import type { Bill, Fields, Line } from './types'
import { newId, type World } from './world'

/** Marks that the client puts on the lines it holds; they are not the server's to keep. */
export const clientMarks = [
  'changeType',
  'goodsUUid',
  'uuid',
  'checked',
  'isActive',
  'showFlag',
  'importByPlan',
]

/** What only the operations change; a header that is sent back can't. */
const serverFields = [
  ...['id', 'sysbillCode', 'details', 'detailAdd', 'detailMdf', 'detailDel'],
  ...['billState', 'billStateFlag', 'billReState', 'weightState', 'progress', 'viewState'],
  ...['planState', 'reChecked', 'moveState', 'sortingState', 'assignState', 'receiveState', 'hasOrder'],
  ...['billDate', 'billEmp', 'checkDate', 'checkEmp', 'createWay'],
  ...['ediSendState', 'ediInteractionFlag', 'ediPriceFlag'],
]

export const without = (record: Fields, names: string[]): Fields =>
  Object.fromEntries(Object.entries(record).filter(([name]) => !names.includes(name)))

export const listOf = (value: unknown): Fields[] => (Array.isArray(value) ? value.filter(isFields) : [])

/** A record as it is kept: dates lose what they have beyond seconds. */
const asKept = (record: Fields): Fields =>
  Object.fromEntries(
    Object.entries(record).map(([name, value]) => [
      name,
      /Date(Begin|End)?$/.test(name) && typeof value === 'number' ? toSecond(value) : value,
    ]),
  )

const keptLine = (line: Fields) => asKept(without(line, clientMarks))

/** A client that has picked goods knows only a part of their record. */
const newLine = (world: World, line: Fields): Line => {
  const { goodsDTO } = line
  const known = isFields(goodsDTO) && goods.find(({ id }) => id === goodsDTO.id)
  return {
    ...keptLine(line),
    ...(known && { goodsDTO: { ...known, ...goodsDTO } }),
    id: newId(world, 'line'),
  }
}

export function billsOf(world: World, resource: BillResource): Bill[] {
  const key = `${resource.server}/${resource.resource}`
  const known = world.bills[key]
  if (known) return known
  const bills: Bill[] = []
  world.bills[key] = bills
  for (const { details, ...header } of resource.seed()) bills.push(newBill(world, resource, header, details))
  return bills
}

/** Bills of one type need an approval where the server's switch or parameter for it is on. */
function startOfApproval(world: World, { approval }: BillResource, { businessTypeDTO }: Fields): Fields {
  const isOn =
    approval !== undefined &&
    (world.rights[`${approval}.sysEnableApproval`] || world.systemParams[approval] === 1)
  const needsIt = isFields(businessTypeDTO) && businessTypeDTO.id === approvalBusinessTypeId
  return isOn && needsIt ? { progress: '0' } : {}
}

function newBill(world: World, resource: BillResource, header: Fields, lines: Fields[]): Bill {
  const id = newId(world, 'bill')
  const bill = {
    businessDate: now(),
    billDate: now(),
    ...structuredClone(resource.preset),
    ...startOfApproval(world, resource, header),
    ...asKept(header),
    id,
    sysbillCode: `${resource.numberPrefix}${id.slice(4).padStart(8, '0')}`,
    details: lines.map((line) => newLine(world, line)),
  }
  resource.complete(bill, world)
  return bill
}

/** Stores a bill as the client sends it: a header with its lines in `detailAdd`, or else in `details`. */
export function createBill(call: Call, resource: BillResource): Bill {
  const sent = resource.contentOf(isFields(call.body) ? call.body : {})
  const lines = listOf(sent.detailAdd ?? sent.details)
  return addBill(call.world, resource, { ...without(sent, serverFields), billEmp: call.account.name }, lines)
}

/** Adds a bill that the server makes by itself. */
export function addBill(world: World, resource: BillResource, header: Fields, lines: Fields[]): Bill {
  const bills = billsOf(world, resource)
  const bill = newBill(world, resource, header, lines)
  bills.push(bill)
  return bill
}

/**
 * Stores a sent header with its three lists of changed lines. Lines to add are appended without a look
 * at what is there, so a client that sends a line twice gets it twice.
 */
export function saveContent(world: World, bill: Bill, sent: unknown): void {
  if (!isFields(sent)) return
  const changed = listOf(sent.detailMdf)
  const removed = new Set(listOf(sent.detailDel).map(({ id }) => id))
  if (changed.some(({ id }) => removed.has(id))) throw new Refusal('同一明细不能同时修改和删除')

  const known = new Set<unknown>(bill.details.map(({ id }) => id))
  const unknown = [...removed, ...changed.map(({ id }) => id)].find((id) => !known.has(id))
  if (unknown !== undefined) throw new Refusal(`单据中没有该明细：${unknown}`)

  Object.assign(bill, asKept(without(sent, serverFields)))
  bill.details = bill.details
    .filter(({ id }) => !removed.has(id))
    .map((line) => ({ ...line, ...keptLine(changed.find(({ id }) => id === line.id) ?? {}) }))
  bill.details.push(...listOf(sent.detailAdd).map((line) => newLine(world, line)))
}

export function deleteBill(world: World, resource: BillResource, bill: Bill): void {
  const bills = billsOf(world, resource)
  bills.splice(bills.indexOf(bill), 1)
}

/** Makes a new bill of a stored one and the content sent with the request, which only the copy takes. */
export function copyBill(call: Call, resource: BillResource, original: Bill): Bill {
  const edited = structuredClone(original)
  saveContent(call.world, edited, call.body)
  const { details, ...header } = edited
  const own = { ...without(header, serverFields), billEmp: call.account.name }
  return addBill(call.world, resource, own, details)
}
