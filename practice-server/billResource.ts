import type { BillCall, BillResource, Operation } from './bill'
import { asked, commonFilters } from './billFilters'
import { checkRight } from './billRights'
import {
  billStates,
  isAtRest,
  isAudited,
  isOpen,
  isUnlocked,
  renameStates,
  stateChanged,
  takesMemo,
} from './billStates'
import { billsOf, createBill, deleteBill, findBill, saveContent, viewBill, without } from './billStore'
import { now } from './clock'
import { cloudBillParams } from './data/terms'
import { page } from './lookup'
import { permissionMapOf } from './permissions'
import { isFields, Refusal, type Call, type Route } from './route'
import type { Bill, Fields } from './types'

type Given = 'server' | 'resource' | 'numberPrefix'

/**
 * Defines a bill family. Each file in `bills/` exports its families as a list called `bills`:
 *
 *   export const bills = [
 *     defineBill({
 *       server: 'j4',
 *       resource: 'breakBills',
 *       rights: 'breakBill',
 *       numberPrefix: 'BS',
 *       tells: ['approval', 'source'],
 *       todo: { group: '库存管理', code: 'breakBill', name: '报损单' },
 *       seed: () => [{ shopDTO: stores[0], details: [billLine('1101', { busUnitOutAmount: 2 })] }],
 *       filters: { reckonBreak: equals('reckonBreak') },
 *       operations: { refreshAccounts: { edits: true }, lock: { set: { lockState: 1 } } },
 *     }),
 *   ]
 *
 * Every family can list, read, create, save, delete, audit, check again, approve, weigh, batch-audit and copy
 * its bills; `operations` adds to these or replaces them. The file exports the family's lookups as a list
 * called `routes`.
 */
export function defineBill(row: Pick<BillResource, Given> & Partial<BillResource>): BillResource {
  const states = renameStates(billStates[row.server], row)
  return {
    answerKey: 'storeBills',
    listsLines: () => false,
    posted: [],
    tells: [],
    stateNames: {},
    postSaves: false,
    contentOf: (sent) => sent,
    complete: () => {},
    summary: () => ({}),
    seed: () => [],
    ...row,
    preset: { ...states.preset, ...row.preset },
    operations: { ...states.operations, ...row.operations },
    filters: { ...commonFilters, ...row.filters },
  }
}

export function billRoutes(resource: BillResource): Route[] {
  const { server, answerKey, morePaths } = resource
  const base = `/accounts/:shop/${resource.resource}`
  const answer = (...bills: Fields[]) => ({ [answerKey]: bills })

  const find = (call: Call): Bill => findBill(call, resource)
  const operate = (call: Call, bills: Bill[]) => run({ ...call, resource, bills, bill: first(bills) })

  const readOrOperate = (call: Call) =>
    call.query.m === undefined ? answer(viewBill(call, resource)) : operate(call, [find(call)])

  const remove = (call: Call) => {
    const bill = find(call)
    checkRight(call, resource, 'delete')
    if (isAudited(resource, bill)) throw new Refusal('单据已审核，不能删除', '1')
    if (!isUnlocked(resource, bill) || !isAtRest(resource, bill)) throw stateChanged()
    deleteBill(call.world, resource, bill)
    return { message: '删除成功' }
  }
  const ofOneBill = [`${base}/:bill`, `${base}/:bill/users/:user`].flatMap((path): Route[] => [
    { server, path, verb: 'GET', answer: readOrOperate },
    { server, path, verb: 'PUT', answer: (call) => operate(call, [find(call)]) },
    { server, path, verb: 'DELETE', answer: remove },
  ])

  const listOrOperate = (call: Call) =>
    call.query.m === undefined && call.verb === 'POST'
      ? { [answerKey]: page(call, listed(call, resource)) }
      : operate(call, chosen(call, resource))

  const posted = resource.posted.map((m): Route => ({
    server,
    path: `${base}/:bill/users/:user`,
    verb: 'POST',
    m,
    answer: (call) => operate(call, [find(call)]),
  }))

  /** Creates a bill, or saves an existing one if the family allows that. */
  function post(call: Call) {
    const id = resource.postSaves && isFields(call.body) ? call.body.id : undefined
    if (!id) {
      checkRight(call, resource, 'create')
      return answer({ id: createBill(call, resource).id })
    }
    const bill = find({ ...call, params: { ...call.params, bill: String(id) } })
    return operate({ ...call, query: {}, params: { bill: bill.id } }, [bill])
  }

  return [
    ...ofOneBill,
    ...posted,
    { server, path: base, verb: 'POST', answer: post },
    ...(morePaths
      ? ([
          { server, path: base + morePaths.create, verb: 'POST', answer: post },
          { server, path: base + morePaths.save, verb: 'PUT', answer: (call) => operate(call, [find(call)]) },
        ] satisfies Route[])
      : []),
    { server, path: base, answer: (call) => operate(call, chosen(call, resource)) },
    { server, path: `${base}/users/:user`, answer: listOrOperate },
    {
      server,
      path: `${base}/sysparams`,
      answer: ({ world }) => ({
        baseDataVO: Object.entries(cloudBillParams).map(([key, value]) => ({
          key,
          value: world.systemParams[key] ?? value,
        })),
      }),
    },
    {
      server,
      path: `${base}/function/:bill`,
      answer: ({ world, account }) => ({ functionMapData: [permissionMapOf(world, account)] }),
    },
  ]
}

function first(bills: Bill[]): Bill {
  const [bill] = bills
  if (!bill) throw new Refusal('请选择单据')
  return bill
}

/** Returns the bills that a list request asks for, newest first, usually without their lines. */
function listed(call: Call, resource: BillResource): Fields[] {
  checkRight(call, resource, 'view')
  const { world, body } = call
  return billsOf(world, resource)
    .filter(asked(body, resource.filters, resource.resource))
    .map((bill) => ({ ...bill, detailCount: bill.details.length, ...resource.summary(bill) }))
    .map((bill) => (resource.listsLines(isFields(body) ? body : {}) ? bill : without(bill, ['details'])))
    .reverse()
}

/** Finds the chosen bills. Their ids arrive as a list, as {"0": id, "1": id}, or joined by "," in a field. */
function chosen(call: Call, resource: BillResource): Bill[] {
  const { ids, billIds, billId } = call.fields
  const given = ids ?? billIds ?? billId ?? Object.values(isFields(call.body) ? call.body : [])
  const wanted = (Array.isArray(call.body) ? call.body : [given]).flat().join(',').split(',')
  return billsOf(call.world, resource).filter(({ id }) => wanted.includes(id))
}

function run(call: BillCall): unknown {
  const { query, params, resource, bills, world, account } = call
  const m = query.m ?? 'modify'
  const operation: Operation | undefined = resource.operations[m]
  if (!operation) throw new Refusal(`演示服务器没有 ${resource.resource} 的操作“${m}”`)
  checkRight(call, resource, m)
  if (typeof operation === 'function') return operation(call)

  const { edits, from = {}, set = {}, message, check, change, answers } = operation
  const isMemoOpen = (bill: Bill) => m === 'modify' && takesMemo(resource, bill)
  const allowed = (bill: Bill) =>
    Object.entries(from).every(([name, values]) => [values].flat().includes(bill[name])) &&
    (!edits || isOpen(resource, bill, world) || isMemoOpen(bill)) &&
    (!isAudited(resource, { ...bill, ...set }) || isAudited(resource, bill) || isAtRest(resource, bill))
  if (!bills.every(allowed)) throw stateChanged()

  check?.(call)

  for (const bill of bills) {
    const wasAudited = isAudited(resource, bill)
    // Only requests for a single bill have content to save.
    if (params.bill !== undefined && isOpen(resource, bill, world)) {
      saveContent(world, bill, isFields(call.body) && resource.contentOf(call.body, bill))
      resource.complete(bill, world)
    } else if (isMemoOpen(bill)) bill.billMemo = call.fields.billMemo
    Object.assign(bill, set)
    change?.({ ...call, bill })
    if (isAudited(resource, bill) !== wasAudited) {
      Object.assign(
        bill,
        wasAudited ? { checkDate: null, checkEmp: '' } : { checkDate: now(), checkEmp: account.name },
      )
    }
  }
  const answered =
    answers && bills.map((bill) => Object.fromEntries(answers.map((name) => [name, bill[name]])))
  return { message, ...(answered && { [resource.answerKey]: answered }) }
}
