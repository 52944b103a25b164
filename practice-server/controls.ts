import { billsOf } from './billStore'
import { billResources } from './families'
import { isFields, Refusal } from './route'
import type { Bill, Fields } from './types'
import { createWorld, type Fault, type LoggedRequest, type World } from './world'

/** Controls for tests and developers, under "/practice/". */
const controls: Record<string, (world: World, sent: Fields) => unknown> = {
  refuse: (world, fault) => addFault(world, 'refuse', fault),
  delay: (world, fault) => addFault(world, 'delay', fault),
  break: (world, fault) => addFault(world, 'break', fault),
  requests: ({ requests }, { m, ...wanted }) =>
    requests.filter((request) => meets(request, { ...wanted, m })),
  /** Changes system parameters, and grants or revokes single rights. */
  settings(world, { systemParams, rights }) {
    Object.assign(world.systemParams, systemParams)
    Object.assign(world.rights, rights)
  },
  /**
   * Changes a bill as another user or the scale station would: new fields for its header and for every line.
   */
  change(world, { resource, bill, line }) {
    const newest = billsIn(world, resource).at(-1)
    Object.assign(newest ?? {}, bill)
    for (const held of newest?.details ?? []) Object.assign(held, line)
  },
  /** Returns the bills of a resource and the number of all pictures. */
  held: (world, { resource }) => ({
    bills: billsIn(world, resource),
    pictures: Object.values(world.pictures).flat().length,
  }),
  reset: (world) => void Object.assign(world, createWorld()),
}

/** Returns the bills of a resource on either kind of server, also before the first request for them. */
function billsIn(world: World, wanted: unknown): Bill[] {
  const held = () => world.bills[`j4/${String(wanted)}`] ?? world.bills[`cld/${String(wanted)}`]
  const resource = billResources.find((one) => one.resource === wanted)
  return held() ?? (resource ? billsOf(world, resource) : [])
}

export function control(world: World, name: string, sent: unknown): unknown {
  const run = Object.hasOwn(controls, name) && controls[name]
  if (!run) throw new Refusal(`no control "${name}"; there are ${Object.keys(controls).join(', ')}`)
  return run(world, isFields(sent) ? sent : {}) ?? {}
}

function addFault(world: World, kind: Fault['kind'], fault: Fields): void {
  world.faults.push({ ...fault, kind })
}

/** Whether a request matches the given verb, part of the path, and `m`. */
export function meets(
  request: Pick<LoggedRequest, 'verb' | 'path' | 'query'>,
  { verb, path, m }: { verb?: unknown; path?: unknown; m?: unknown },
): boolean {
  const parts = String(path ?? '').split('*')
  const pattern = new RegExp(parts.map((part) => part.replace(/[\\^$.|?+()[\]{}]/g, '\\$&')).join('.*'))
  return (
    (verb ?? request.verb) === request.verb &&
    (m ?? request.query.m) === request.query.m &&
    pattern.test(request.path)
  )
}

/** Returns the faults for a request, and removes each after its last use. */
export function takeFaults(world: World, request: LoggedRequest): Fault[] {
  const met = world.faults.filter((fault) => meets(request, fault))
  for (const fault of met) fault.times = (fault.times ?? 1) - 1
  world.faults = world.faults.filter(({ times = 1 }) => times > 0)
  return met
}
