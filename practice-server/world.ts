import type { Named } from './data/records'
import { systemParams } from './data/terms'
import type { Bill, Fields, Server, Verb } from './types'

export interface SignIn {
  username: string
  deviceId: string
  /** The sign-in was ended by one on another device. */
  takenOver: boolean
}

export interface LoggedRequest {
  server: Server
  verb: Verb
  /** The path after "/mbapi", without the query string. */
  path: string
  query: Record<string, string>
  body: unknown
  cookies: Record<string, string>
}

/** A fault for the next matching calls. */
export interface Fault {
  verb?: Verb
  /** A part of the path; "*" matches any text. */
  path?: string
  m?: string
  /** The number of calls to affect, 1 by default. */
  times?: number
  kind: 'refuse' | 'delay' | 'break'
  /** For "refuse": the error record. */
  errorCode?: string
  message?: string
  /** For "delay": milliseconds before the response. */
  ms?: number
  /** For "break": cut the connection, send an error page, or send a page in place of JSON. */
  how?: 'connection' | 'error' | 'page'
}

/**
 * The data of one back office. All browsers share one, unless the cookie "practice-world" names another: each
 * test uses its own, so that tests don't affect each other.
 */
export interface World {
  signIns: Map<string, SignIn>
  /** Changed passwords, by account name. */
  passwords: Record<string, string>
  systemParams: Fields
  /** Single rights and switches, such as "breakBill.check", that override those of every account. */
  rights: Record<string, boolean>
  shortcuts: Record<string, string[]>
  bills: Record<string, Bill[]>
  /** The ordering plans that users saved, by organisation. */
  plans: Record<string, Named[]>
  /** The data URLs of pictures, by the id of their bill or line. */
  pictures: Record<string, string[]>
  /** Evaluations of deliveries, by receipt id. */
  scores: Map<string, unknown>
  looksAtFlour: number
  faults: Fault[]
  requests: LoggedRequest[]
  /** The last number that `newId` used. */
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
