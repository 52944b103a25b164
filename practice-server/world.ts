import type { Named } from './data/records'
import { systemParams } from './data/terms'
import type { Bill, Fields, Server, Verb } from './types'

export interface SignIn {
  username: string
  deviceId: string
  /** Another device has taken this sign-in over. */
  takenOver: boolean
}

export interface LoggedRequest {
  server: Server
  verb: Verb
  /** Behind "/mbapi", without the query string. */
  path: string
  query: Record<string, string>
  body: unknown
  cookies: Record<string, string>
}

/** What is to go wrong with the next calls that match. */
export interface Fault {
  verb?: Verb
  /** A part of the path; "*" stands for any text. */
  path?: string
  m?: string
  /** How many calls it meets, 1 by default. */
  times?: number
  kind: 'refuse' | 'delay' | 'break'
  /** refuse */
  errorCode?: string
  message?: string
  /** delay: how long the answer is held back */
  ms?: number
  /** break: no answer at all, an error page, or a page where JSON is due */
  how?: 'connection' | 'error' | 'page'
}

/**
 * All that one back office remembers. Everyone shares one, except browsers that name another in the
 * cookie "practice-world": tests take one each and don't disturb each other.
 */
export interface World {
  signIns: Map<string, SignIn>
  /** Passwords that were changed, by account name. */
  passwords: Record<string, string>
  systemParams: Fields
  /** Single rights and switches, such as "breakBill.check", given or taken from every account. */
  rights: Record<string, boolean>
  shortcuts: Record<string, string[]>
  bills: Record<string, Bill[]>
  /** Often-ordered plans that bills were saved as, by organisation. */
  plans: Record<string, Named[]>
  /** Addresses of the pictures of a bill or a line, by its id. */
  pictures: Record<string, string[]>
  /** The scores that deliveries have got, by the ids of their receipts. */
  scores: Map<string, unknown>
  looksAtFlour: number
  faults: Fault[]
  requests: LoggedRequest[]
  /** Where `newId` stands. */
  lastId: number
}

export function createWorld(): World {
  return {
    signIns: new Map(),
    passwords: {},
    systemParams: { ...systemParams },
    rights: {},
    shortcuts: {},
    bills: {},
    plans: {},
    pictures: {},
    scores: new Map(),
    looksAtFlour: 0,
    faults: [],
    requests: [],
    lastId: 1000,
  }
}

export const newId = (world: World, prefix: string) => `${prefix}${++world.lastId}`
