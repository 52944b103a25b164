import type { Account } from './data/people'
import type { Fields, Server, Verb } from './types'
import type { World } from './world'

export interface Call {
  server: Server
  verb: Verb
  /** The path after "/mbapi". */
  path: string
  /** The named segments of the route's path. */
  params: Record<string, string>
  query: Record<string, string>
  body: unknown
  /** The fields of query and body together, since lookups accept filters in either. */
  fields: Fields
  account: Account
  world: World
}

export type CallBeforeSignIn = Omit<Call, 'account'>

interface Place {
  path: string
  m?: string
  /** Any verb and both kinds of server if not given. */
  verb?: Verb
  server?: Server
}

/**
 * A route. The most specific one wins: first by the number of literal segments, then by `m`. A route without
 * `m` handles every `m` that has no route of its own.
 *
 *   { path: '/accounts/:shop/users/:user/shops', m: 'getRdcByUserHouse', answer: () => ({ shops: [centre] }) }
 *
 * `answer` returns the envelope's `data`, or throws a `Refusal`.
 */
export type Route = Place &
  (
    | { open?: false; answer: (call: Call) => unknown }
    | { open: true; answer: (call: CallBeforeSignIn) => unknown }
  )

/** Refuses a request; the envelope's `data` becomes this error record. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly errorCode?: string,
    /** The kind of record that caused the refusal. */
    readonly entity?: string,
  ) {
    super(message)
  }
}

export const isFields = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const segmentsOf = (path: string) => path.split('/').filter(Boolean)
const literals = (route: Route) => segmentsOf(route.path).filter((segment) => !segment.startsWith(':')).length

export const bySpecificity = (a: Route, b: Route) =>
  literals(b) - literals(a) || Number(b.m !== undefined) - Number(a.m !== undefined)

function paramsOf(route: Route, path: string): Record<string, string> | undefined {
  const pattern = segmentsOf(route.path)
  const segments = segmentsOf(path)
  if (pattern.length !== segments.length) return undefined
  const params: Record<string, string> = {}
  for (const [index, name] of pattern.entries()) {
    const segment = segments[index] ?? ''
    if (name.startsWith(':')) params[name.slice(1)] = decodeURIComponent(segment)
    else if (name !== segment) return undefined
  }
  return params
}

/** Returns the first matching route; the routes must be sorted by specificity. */
export function findRoute(
  routes: Route[],
  { server, verb, path, m }: Required<Omit<Place, 'm'>> & Pick<Place, 'm'>,
): { route: Route; params: Record<string, string> } | undefined {
  for (const route of routes) {
    if ((route.verb ?? verb) !== verb || (route.server ?? server) !== server) continue
    if (route.m !== undefined && route.m !== m) continue
    const params = paramsOf(route, path)
    if (params) return { route, params }
  }
  return undefined
}
