import type { Call } from './route'
import type { Bill, Fields, Server } from './types'
import type { World } from './world'

export interface BillCall extends Call {
  resource: BillResource
  /** The bill in the request's path, or the first of the chosen bills. */
  bill: Bill
  bills: Bill[]
}

/** Stores the content of the request, then changes the bill's state. */
export interface Step {
  /** The operation edits the bill: refused if the bill is audited, in approval or at the scale. */
  edits?: boolean
  /** Field values that the bill must have before; a list means any of them. */
  from?: Fields
  set?: Fields
  /** Most operations succeed without a message. */
  message?: string
  /** Runs before anything changes; throws to refuse. */
  check?: (call: BillCall) => void
  /** Further changes to the bill. */
  change?: (call: BillCall) => void
  /** Bill fields to return along with the message. */
  answers?: readonly string[]
}

/** A function handles the whole request: it also stores the content, and returns the response's data. */
export type Operation = Step | ((call: BillCall) => unknown)

/** Second check, scale station, approval, and the way the bill was made. */
export type StatePart = 'recheck' | 'weighing' | 'approval' | 'source'

export interface BillResource {
  server: Server
  /** The path segment after the organisation. */
  resource: string
  /** The bill type's name in the permissions. */
  rights?: string
  /** The first letters of bill numbers. */
  numberPrefix: string
  /** The response field that holds the bills. */
  answerKey: string
  /** Whether the response to a list request includes the lines. */
  listsLines: (asked: Fields) => boolean
  /** The parts of its state that a new bill contains, in addition to its audit. */
  tells: readonly StatePart[]
  /** Fields of a new bill that the client doesn't send. */
  preset: Fields
  /** The family's own names for `billState` and `billReState`. */
  stateNames: Partial<Record<string, string>>
  /**
   * Switches approvals on: a bill type with the switch `sysEnableApproval`, such as "breakBill", or the name of a
   * system parameter.
   */
  approval?: string
  /** If this switch is on, approvers may edit the whole bill; otherwise only its memo. */
  editedInApproval?: string
  /** The requests that a bill at the scale accepts: none by default. "anything" includes its audit. */
  atScale?: 'changes' | 'anything'
  /** The values of `m` that the client sends with POST instead of PUT. */
  posted: readonly string[]
  /** A POST with the id of a stored bill saves that bill. */
  postSaves: boolean
  /** Further paths to create and save bills, such as "/:in/:out" and "/:in/:out/:bill". */
  morePaths?: { create: string; save: string }
  /** Operations by `m`. */
  operations: Record<string, Operation>
  /** For each field of a list request, whether a bill matches its value. */
  filters: Record<string, (bill: Bill, value: string) => boolean>
  /** Converts the request's content to the usual form, for families with another one. */
  contentOf: (sent: Fields, bill?: Bill) => Fields
  /** Adds the fields that the server computes, each time a bill is stored. */
  complete: (bill: Bill, world: World) => void
  /** Additional fields of a bill in lists, such as sums over its lines. */
  summary: (bill: Bill) => Fields
  /** Shows the number of open bills among the home screen's to-dos. */
  todo?: { group: string; code: string; name: string }
  seed: () => { details: Fields[]; [header: string]: unknown }[]
}
