import { isRecord, valueOf } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { showConfirm } from '@/ui/messages'
import { askIfOwn } from './makeOnce'

/** A bill as its family's list shows it. */
export interface FoundBill {
  id?: string
  sysbillCode?: string
  /** `sysbillCode`, as some lists spell it. */
  sysBillCode?: string
  billEmp?: string
}

/** A page of the family's list. Dates are in milliseconds. */
export interface ListedRange {
  from: number
  to: number
  start: number
  size: number
}
export type FindListed = (range: ListedRange) => Promise<readonly FoundBill[]>

/** A request that creates a bill. */
export interface Creation {
  content: object
  /** Ids of bills that the app knew before the request: none of them is the new one. */
  known: ReadonlySet<string>
  /** The bill is a copy, and has the date of the original. */
  isCopy?: boolean
}

const heardOf = new Set<string>()
export const knownBills = (): ReadonlySet<string> => new Set(heardOf)
export function knowBills(bills: readonly { id?: string }[]): void {
  for (const { id } of bills) if (id) heardOf.add(id)
}

/** Returns the id of a new bill from an answer that is the id, or has the bill in `storeBills`. */
export function idIn(answer: unknown): string | undefined {
  const bills = isRecord(answer) ? (answer.storeBills as { id?: string }[] | undefined) : undefined
  const id = isRecord(answer) ? bills?.[0]?.id : answer
  return id ? String(id) : undefined
}

const PAGE = 50
const SECOND = 1000
const MINUTE = 60 * SECOND
const DAY = 24 * 60 * MINUTE

const isTime = (value: unknown): value is number => typeof value === 'number' && value > 1e12

/** Whether a name on the server is the signed-in user's. */
export function isOwnName(name = ''): boolean {
  const { loginerName, loginerUserName, loginerCode } = store.loginer
  return name !== '' && [loginerName, loginerUserName, loginerCode].includes(name)
}

/** Whether a listed bill has the supplier, the warehouse and so on that were sent. */
const hasHeader = (listed: FoundBill, content: object): boolean =>
  Object.entries(content).every(([field, value]) => {
    const held = valueOf(listed, field)
    return !isRecord(value) || !isRecord(held) || !value.id || held.id === value.id
  })

/**
 * Looks for the bill of a request without an answer, and returns its id. A date taken from the clock identifies the
 * bill, whatever colleagues have changed since; for other dates the user is asked which bill it is. If the family has
 * no list to look in, he decides whether to send the request again.
 */
export async function findMade(
  { findListed, dateField = 'businessDate' }: { findListed?: FindListed; dateField?: string },
  { content, known, isCopy }: Creation,
): Promise<string | undefined> {
  const date = valueOf(content, dateField)
  if (!findListed || !isTime(date)) {
    await showConfirm({ message: '上次提交可能已经成功，确定要再次提交吗？' })
    return undefined
  }
  const isFromClock = date % SECOND !== 0 && !isCopy

  const isMade = async (bill: FoundBill): Promise<boolean> => {
    const { id = '', billEmp, sysbillCode, sysBillCode = '' } = bill
    const held = valueOf(bill, dateField)
    const gap = isTime(held) ? Math.abs(held - date) : Infinity
    // The server may store only whole seconds, or whole minutes.
    const isOtherDate = isTime(held) && gap >= (held % MINUTE ? SECOND : MINUTE)
    if (known.has(id) || isOtherDate || (billEmp && !isOwnName(billEmp))) return false
    if (isFromClock && gap < SECOND) return true
    return hasHeader(bill, content) && askIfOwn(`单据${sysbillCode ?? sysBillCode}是刚才生成的吗?`)
  }

  // A day before and after, since the server may use another time zone.
  const range = { from: date - DAY, to: date + DAY, size: PAGE }
  const seen = new Set<string | undefined>()
  for (let start = 0; ; start += PAGE) {
    const bills = await findListed({ ...range, start })
    // Some servers repeat the last page when asked for the next one.
    if (bills.every(({ id }) => seen.has(id))) return undefined
    for (const { id } of bills) seen.add(id)
    for (const bill of bills) if (await isMade(bill)) return bill.id
    if (bills.length < PAGE) return undefined
  }
}
