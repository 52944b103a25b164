import { billsOf } from './billStore'
import { billResources } from './families'
import { isFields, Refusal } from './route'
import type { Bill, Fields } from './types'
import { createWorld, type Fault, type LoggedRequest, type World } from './world'

/** What a test or a developer can do to the practice server under "/practice/". */
const controls: Record<string, (world: World, sent: Fields) => unknown> = {
  refuse: (world, fault) => addFault(world, 'refuse', fault),
  delay: (world, fault) => addFault(world, 'delay', fault),
  break: (world, fault) => addFault(world, 'break', fault),
  requests: ({ requests }, { m, ...wanted }) =>
    requests.filter((request) => meets(request, { ...wanted, m })),
  /** Changes system parameters, and gives or takes single rights. */
  settings(world, { systemParams, rights }) {
    Object.assign(world.systemParams, systemParams)
    Object.assign(world.rights, rights)
  },
  /** What others do to a bill, such as the scale station: new fields for its header and for each line. */
  change(world, { resource, bill, line }) {
    const newest = billsIn(world, resource).at(-1)
    Object.assign(newest ?? {}, bill)
    for (const held of newest?.details ?? []) Object.assign(held, line)
  },
  /** What the back office holds: the bills of a resource, and how many pictures there are. */
  held: (world, { resource }) => ({
    bills: billsIn(world, resource),
    pictures: Object.values(world.pictures).flat().length,
  }),
  reset: (world) => void Object.assign(world, createWorld()),
}

/** The bills of a resource, which either kind of server may have; nobody needs to have looked at them. */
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

/** Does a request fit the verb, part of a path and `m` that were asked for? */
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

/** The faults that meet this request; each counts down and is gone after its last. */
export function takeFaults(world: World, request: LoggedRequest): Fault[] {
  const met = world.faults.filter((fault) => meets(request, fault))
  for (const fault of met) fault.times = (fault.times ?? 1) - 1
  world.faults = world.faults.filter(({ times = 1 }) => times > 0)
  return met
}
