import { isRecord } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { showConfirm, type Stopped } from '@/ui/messages'

/** A bill as its family's list shows it. */
export interface FoundBill {
  id?: string
  sysbillCode?: string
  /** The same, as some lists write it. */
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

/** A request that makes a bill, by which that is known again. */
export interface Creation {
  content: object
  /** Unknown where the server makes the lines. */
  lineCount?: number
  /** Bills that this phone had heard of before: none of them is the new one. */
  known: ReadonlySet<string>
  /** It has the date of another bill. */
  isCopy?: boolean
}

const heardOf = new Set<string>()
export const knownBills = (): ReadonlySet<string> => new Set(heardOf)
export function knowBills(bills: readonly { id?: string }[]): void {
  for (const { id } of bills) if (id) heardOf.add(id)
}

/** The id of a bill that the server has made: the answer itself, or that of the first bill in it. */
export function idIn(answer: unknown): string | undefined {
  const bills = isRecord(answer) ? (answer.storeBills as { id?: string }[] | undefined) : undefined
  const id = isRecord(answer) ? bills?.[0]?.id : answer
  return id ? String(id) : undefined
}

const PAGE = 50
const DAY = 24 * 60 * 60_000

const isTime = (value: unknown): value is number => typeof value === 'number' && value > 1e12

/** The same date, of which a server may keep no more than the seconds. */
const isKept = (held: number, sent: number) => held === sent || held === sent - (sent % 1000)

/** Dates that the server sets by itself. */
const serverDates = ['billDate', 'checkDate']

function canBe(listed: FoundBill, { content, lineCount, known }: Creation): boolean {
  const { loginerName, loginerUserName, loginerCode } = store.loginer
  const fields = listed as Record<string, unknown>
  return (
    !known.has(listed.id ?? '') &&
    (!listed.billEmp || [loginerName, loginerUserName, loginerCode].includes(listed.billEmp)) &&
    (lineCount === undefined || (listed.detailCount ?? lineCount) === lineCount) &&
    Object.entries(content).every(([field, value]) => {
      const held = fields[field]
      if (isTime(value) && isTime(held)) return isKept(held, value) || serverDates.includes(field)
      return !isRecord(value) || !isRecord(held) || !value.id || held.id === value.id
    })
  )
}

async function isMeant({ sysbillCode, sysBillCode = '' }: FoundBill): Promise<boolean> {
  try {
    await showConfirm({ message: `单据${sysbillCode ?? sysBillCode}是刚才生成的吗?` })
    return true
  } catch (declined) {
    if ((declined as Stopped).byBackKey) throw declined
    return false
  }
}

/**
 * Looks for the bill that a request has made, should it have arrived after all. A date that was taken from the clock
 * names it, to the second at least; where others can have the same one, the user knows better. Where there is nothing
 * to look in, the user says whether to send it again.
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
  // Whole days around it: the server may read a date in another time zone.
  const range = { from: date - DAY, to: date + DAY, size: PAGE }
  const seen = new Set<string | undefined>()
  for (let start = 0; ; start += PAGE) {
    const bills = await findListed({ ...range, start })
    // Some servers repeat the last page when they are asked for the one behind it.
    if (bills.every(({ id }) => seen.has(id))) return undefined
    for (const { id } of bills) seen.add(id)
    for (const bill of bills) {
      if (canBe(bill, creation) && (isNamed || (await isMeant(bill)))) return bill.id
    }
    if (bills.length < PAGE) return undefined
  }
}
