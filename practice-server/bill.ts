import type { Call } from './route'
import type { Bill, Fields, Server } from './types'
import type { World } from './world'

export interface BillCall extends Call {
  resource: BillResource
  /** The bill of the path, or the first of the chosen ones. */
  bill: Bill
  bills: Bill[]
}

/** Stores the sent content, then moves the bill from one state to another. */
export interface Step {
  /** Changes what the bill says: an audited bill takes none of that, nor one in approval or at the scale. */
  edits?: boolean
  /** The states in which it is allowed; a field may allow several values. */
  from?: Fields
  set?: Fields
  /** Most orders are answered without a word. */
  message?: string
  /** Runs first, and may refuse. */
  check?: (call: BillCall) => void
  /** What else it does to the bill. */
  change?: (call: BillCall) => void
  /** Fields of the bills that the answer holds, beside the message. */
  answers?: readonly string[]
}

/** A function does everything itself, storing the sent content included, and gives the answer. */
export type Operation = Step | ((call: BillCall) => unknown)

/** A second check, the scale station, an approval, and how the bill was made. */
export type StatePart = 'recheck' | 'weighing' | 'approval' | 'source'

export interface BillResource {
  server: Server
  /** The segment behind the organisation in the path. */
  resource: string
  /** What the permissions call the bill type. */
  rights?: string
  /** Bill numbers begin with it. */
  numberPrefix: string
  /** The key under which bills are answered. */
  answerKey: string
  /** Does a list request ask for the lines, too? */
  listsLines: (asked: Fields) => boolean
  /** What the state of an on-premises bill tells beyond its audit. */
  tells: readonly StatePart[]
  /** Fields of a new bill that the client doesn't send. */
  preset: Fields
  /** What the family calls `billState` and `billReState`, where it has other names for them. */
  stateNames: Partial<Record<string, string>>
  /**
   * What sends bills through an approval: the bill type whose switch `sysEnableApproval` is asked for, such as
   * "breakBill", or a system parameter.
   */
  approval?: string
  /** The switch that lets those who approve a bill edit it meanwhile; without it they write its memo. */
  editedInApproval?: string
  /** Orders about a bill, by their `m`, that are posted. */
  posted: readonly string[]
  /** A bill that is posted with the id of a stored one is saved in its place. */
  postSaves: boolean
  /** Further paths on which bills are made and saved: "/:in/:out", "/:in/:out/:bill". */
  morePaths?: { create: string; save: string }
  /** By `m`. */
  operations: Record<string, Operation>
  /** Does a bill match a field of the list request? */
  filters: Record<string, (bill: Bill, value: string) => boolean>
  /** Gives what the client sends the usual form, where the family has one of its own. */
  contentOf: (sent: Fields, bill?: Bill) => Fields
  /** Fills in what the client leaves to the server, whenever a bill is stored. */
  complete: (bill: Bill, world: World) => void
  /** Further fields of a bill in a list, such as sums over its lines. */
  summary: (bill: Bill) => Fields
  /** Counts the family's open bills among the to-dos of the home screen. */
  todo?: { group: string; code: string; name: string }
  seed: () => { details: Fields[]; [header: string]: unknown }[]
}
