import { isRecord } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { showConfirm } from '@/ui/messages'
import { askIfOwn } from './makeOnce'
import { valueOf } from './versions/compare'

/** A bill as its family's list shows it. */
export interface FoundBill {
  id?: string
  sysbillCode?: string
  /** `sysbillCode`, as some lists spell it. */
  sysBillCode?: string
  billEmp?: string
  detailCount?: number
}

/** A page of the family's list. Dates are in milliseconds. */
export interface ListedRange {
  from: number
  to: number
  start: number
  size: number
}
export type FindListed = (range: ListedRange) => Promise<readonly FoundBill[]>

/** A request that creates a bill, with all that identifies the bill in a list. */
export interface Creation {
  content: object
  /** Undefined if the server adds the lines. */
  lineCount?: number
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
const DAY = 24 * 60 * 60_000

const isTime = (value: unknown): value is number => typeof value === 'number' && value > 1e12

/** Compares dates, of which a server may store only the seconds. */
const isKept = (held: number, sent: number) => held === sent || held === sent - (sent % 1000)

/** Dates that the server sets itself. */
const serverDates = ['billDate', 'checkDate']

/** Whether a name on the server is the signed-in user's. */
export function isOwnName(name = ''): boolean {
  const { loginerName, loginerUserName, loginerCode } = store.loginer
  return name !== '' && [loginerName, loginerUserName, loginerCode].includes(name)
}

function canBe(listed: FoundBill, { content, lineCount, known }: Creation): boolean {
  const fields = listed as Record<string, unknown>
  return (
    !known.has(listed.id ?? '') &&
    (!listed.billEmp || isOwnName(listed.billEmp)) &&
    (lineCount === undefined || (listed.detailCount ?? lineCount) === lineCount) &&
    Object.entries(content).every(([field, value]) => {
      const held = fields[field]
      if (isTime(value) && isTime(held)) return isKept(held, value) || serverDates.includes(field)
      return !isRecord(value) || !isRecord(held) || !value.id || held.id === value.id
    })
  )
}

const isMeant = ({ sysbillCode, sysBillCode = '' }: FoundBill): Promise<boolean> =>
  askIfOwn(`单据${sysbillCode ?? sysBillCode}是刚才生成的吗?`)

/**
 * Looks for the bill of a request without an answer, and returns its id. A date taken from the clock identifies
 * the bill; for other dates the user is asked which bill it is. If the family has no list to look in, the user
 * decides whether to send the request again.
 */
export async function findMade(
  { findListed, dateField = 'businessDate' }: { findListed?: FindListed; dateField?: string },
  creation: Creation,
): Promise<string | undefined> {
  const date = (creation.content as Record<string, unknown>)[dateField]
  if (!findListed || !isTime(date)) {
    await showConfirm({ message: '上次提交可能已经成功，确定要再次提交吗？' })
    return undefined
  }
  const isNamed = date % 1000 !== 0 && !creation.isCopy
  // Date and maker identify the bill, whatever colleagues have changed since.
  const dated: Creation = { content: { [dateField]: date }, known: creation.known }
  const isIdentified = (bill: FoundBill) =>
    isNamed && isOwnName(bill.billEmp) && isTime(valueOf(bill, dateField))
  // A day before and after, since the server may use another time zone.
  const range = { from: date - DAY, to: date + DAY, size: PAGE }
  const seen = new Set<string | undefined>()
  for (let start = 0; ; start += PAGE) {
    const bills = await findListed({ ...range, start })
    // Some servers repeat the last page when asked for the next one.
    if (bills.every(({ id }) => seen.has(id))) return undefined
    for (const { id } of bills) seen.add(id)
    for (const bill of bills) {
      if (canBe(bill, isIdentified(bill) ? dated : creation) && (isNamed || (await isMeant(bill))))
        return bill.id
    }
    if (bills.length < PAGE) return undefined
  }
}
