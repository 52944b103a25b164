import type { BillResource } from './bill'
import { checkRight } from './billRights'
import { now, toSecond } from './clock'
import { goods } from './data/goods'
import { approvalBusinessTypeId } from './data/terms'
import { isFields, Refusal, type Call } from './route'
import type { Bill, Fields, Line } from './types'
import { newId, type World } from './world'

/** Fields that the client adds to lines for its own use; the server doesn't store them. */
export const clientMarks = [
  'changeType',
  'goodsUUid',
  'uuid',
  'checked',
  'isActive',
  'showFlag',
  'importByPlan',
]

/** Header fields that only operations change; values in a saved header are ignored. */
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

/** Cuts dates to whole seconds, like the database. */
const asKept = (record: Fields): Fields =>
  Object.fromEntries(
    Object.entries(record).map(([name, value]) => [
      name,
      /Date(Begin|End)?$/.test(name) && typeof value === 'number' ? toSecond(value) : value,
    ]),
  )

const keptLine = (line: Fields) => asKept(without(line, clientMarks))

/** Completes the goods' record: after picking goods, the client sends only a part of it. */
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

/** Finds the bill in the request's path. */
export function findBill({ world, params }: Call, resource: BillResource): Bill {
  const bill = billsOf(world, resource).find(({ id }) => id === params.bill)
  if (!bill) throw new Refusal('单据不存在或已被删除')
  return bill
}

/** Finds the bill in the request's path, for a user who wants to see it. */
export function viewBill(call: Call, resource: BillResource): Bill {
  checkRight(call, resource, 'view')
  return findBill(call, resource)
}

/** Sets the approval fields of a new bill, if the server's switch or parameter requires an approval. */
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

/** Stores a new bill from a request: a header with its lines in `detailAdd` or `details`. */
export function createBill(call: Call, resource: BillResource): Bill {
  const sent = resource.contentOf(isFields(call.body) ? call.body : {})
  const lines = listOf(sent.detailAdd ?? sent.details)
  return addBill(call.world, resource, { ...without(sent, serverFields), billEmp: call.account.name }, lines)
}

/** Adds a bill that the server itself creates. */
export function addBill(world: World, resource: BillResource, header: Fields, lines: Fields[]): Bill {
  const bills = billsOf(world, resource)
  const bill = newBill(world, resource, header, lines)
  bills.push(bill)
  return bill
}

/**
 * Stores a header and its three lists of changed lines. New lines are appended without a check for
 * duplicates, so that tests notice a client that sends a line twice.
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

/** Creates a copy of a stored bill, including the changes in the request; the original stays unchanged. */
export function copyBill(call: Call, resource: BillResource, original: Bill): Bill {
  const edited = structuredClone(original)
  saveContent(call.world, edited, call.body)
  const { details, ...header } = edited
  const own = { ...without(header, serverFields), billEmp: call.account.name }
  return addBill(call.world, resource, own, details)
}
