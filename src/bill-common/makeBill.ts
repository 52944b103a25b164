import { isRecord } from '@/core/pure/records'
import { store } from '@/core/state/store'
import { answerOf } from './answerOf'
import { makeOnce } from './makeOnce'

/** A bill as its family's list shows it. */
export interface ListedBill {
  id?: string
  billEmp?: string
  detailCount?: number
}

/** Asks the family's list for the newest bills of a date, which is in milliseconds. */
export type FindListed = (businessDate: number) => PromiseLike<readonly ListedBill[]>

interface Content {
  content: object
  /** Unknown where the server makes the lines. */
  lineCount?: number
}

interface MadeBill {
  answer: unknown
  /** Unknown when the server has not told it. */
  id?: string
}

/** Bills that this phone has shown: none of them is one that it has not heard of yet. */
const known = new Set<string>()
export const knowBill = (id: string): void => void known.add(id)

/** The id of a bill that the server has made: the answer itself, or that of the first bill in it. */
function idIn(answer: unknown): string | undefined {
  const { storeBills } = answer as { storeBills?: { id?: string }[] }
  const id = isRecord(answer) ? storeBills?.[0]?.id : answer
  return id ? String(id) : undefined
}

const isTime = (value: unknown): value is number => typeof value === 'number' && value > 1e12

/** Dates that the server sets by itself. */
const serverDates = ['billDate', 'checkDate']

const isOwn = ({ billEmp }: ListedBill): boolean => {
  const { loginerName, loginerUserName, loginerCode } = store.loginer
  return !billEmp || [loginerName, loginerUserName, loginerCode].includes(billEmp)
}

/** Dates are exact to the millisecond, so that they, partners, user and number of lines name a bill. */
export function isMadeOf(listed: ListedBill, { content, lineCount }: Content): boolean {
  const fields = listed as Record<string, unknown>
  const fits = ([field, value]: [string, unknown]) => {
    const held = fields[field]
    if (isTime(value) && isTime(held)) return held === value || serverDates.includes(field)
    return !isRecord(value) || !isRecord(held) || !value.id || held.id === value.id
  }
  return (
    isOwn(listed) &&
    (lineCount === undefined || (listed.detailCount ?? lineCount) === lineCount) &&
    !known.has(listed.id ?? '') &&
    Object.entries(content).every(fits)
  )
}

interface Making {
  request: (content: object) => PromiseLike<unknown>
  findListed?: FindListed
  /** The date by which the list is asked. */
  dateField?: string
}

/**
 * Has the server make a bill of the content, and make it once: when the answer was lost, the next try first
 * looks for the bill in the family's list. `key` names what is made, as in `makeOnce`.
 */
export async function makeBill(
  key: unknown,
  sent: Content,
  { request, findListed, dateField = 'businessDate' }: Making,
): Promise<MadeBill> {
  const dateOf = ({ content }: Content) => (content as Record<string, unknown>)[dateField]
  const find =
    findListed && isTime(dateOf(sent))
      ? async (lost: Content): Promise<MadeBill | undefined> => {
          const bills = await answerOf(findListed(Number(dateOf(lost))))
          const made = bills.find((bill) => isMadeOf(bill, lost))
          return made && { answer: { storeBills: [made] }, id: made.id }
        }
      : undefined

  const send = async (now: Content): Promise<MadeBill> => {
    const answer = await answerOf(request(now.content))
    return { answer, id: idIn(answer) ?? (await find?.(now))?.id }
  }
  const made = await makeOnce(key, sent, { send, find })
  if (made.id) knowBill(made.id)
  return made
}
