import type { Practice } from './practice'
import type { Action, Family } from './user'

/** The stored data of a family, as text for comparisons. */
export interface Held {
  bills: string[]
  pictures: number
  /**
   * How often each operation was called that leaves no trace in a bill; `last` is the
   * content of the last call.
   */
  orders: number[]
  last: unknown
}

/** Removes ids, bill numbers and times, which differ from run to run. */
export const blank = (text: string) =>
  text
    .replace(/[A-Z]{2,4}\d{8}/g, '#')
    .replace(/\b(bill|line|picture)\d+/g, '$1#')
    .replace(/\d{4}-\d\d-\d\d( \d\d:\d\d(:\d\d)?)?/g, '@')

/**
 * Normalises a value: removes times, converts numbers to text, and reduces named records to their names.
 * Records without a name are nested lines.
 */
function plainValue(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(plainValue)
  if (value && typeof value === 'object') {
    const { id, name, ...fields } = value as Record<string, unknown>
    return id && name ? name : plainFields({ ...fields, name })
  }
  return Number(value) > 1e12 ? '@' : (value ?? '') === '' ? undefined : String(value)
}

const plainFields = (record: object) =>
  Object.fromEntries(
    Object.entries(record)
      .sort(([one], [other]) => (one < other ? -1 : 1))
      .map(([name, value]) => [name, plainValue(value)]),
  )

/** Returns a header or a line as text, without the parts that differ from run to run. */
const plain = ({ id: _id, ...fields }: { id: string }) => blank(JSON.stringify(plainFields(fields)))

export async function heldBy(
  practice: Practice,
  { resource }: Family,
  { counts = [], lastOf }: Action,
): Promise<Held> {
  const { bills, pictures } = await practice.held(resource)
  // The long bill only serves measurements.
  const short = bills.filter(({ details }) => details.length < 100)
  const texts = short.map(({ details, ...header }) =>
    [plain(header), ...details.map(plain).sort()].join('\n'),
  )
  const orders = await Promise.all(counts.map(async (m) => (await practice.requests({ m })).length))
  const last = lastOf && (await practice.requests({ m: lastOf.m })).at(-1)
  return { bills: texts.sort(), pictures, orders, last: last && lastOf?.read(last.body) }
}

/** Returns the first difference between the expected and the actual data. */
export function difference(due: Held, got: Held): string {
  const linesOf = ({ bills, ...others }: Held) => [
    ...bills.flatMap((bill) => bill.split('\n')),
    JSON.stringify(others),
  ]
  const [dueLines, gotLines] = [linesOf(due), linesOf(got)]
  const missing = dueLines.find((line, index) => line !== gotLines[index]) ?? ''
  const found = gotLines.find((line, index) => line !== dueLines[index]) ?? ''
  const end = [...missing].findIndex((letter, index) => letter !== found[index])
  const part = (line: string) => line.slice(Math.max(0, end - 40), end + 60)
  return missing === found ? '' : `\n  due: …${part(missing)}…\n  got: …${part(found)}…`
}
