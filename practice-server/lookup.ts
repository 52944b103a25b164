import { isFields, type Call, type Route } from './route'
import type { Fields } from './types'

const searched = ['name', 'code', 'pinYin', 'barCode', 'sysbillCode']

/** Returns the records whose names contain the typed text. */
export function search<Row extends object>(rows: readonly Row[], text: unknown): Row[] {
  const wanted = String(text ?? '')
    .trim()
    .toUpperCase()
  return rows.filter((row) => {
    const own = row as Fields
    const fields: Fields = isFields(own.goodsDTO) ? own.goodsDTO : own
    return searched.some((name) =>
      String(fields[name] ?? '')
        .toUpperCase()
        .includes(wanted),
    )
  })
}

/** The request field with the search text, if it isn't the usual one of the verb. */
type TextField = 'keyword' | 'keyWord' | 'searchText'

/**
 * Returns the records that match the search text: all, or one page if the request asks for pages. Without
 * `start`, that is the first page.
 */
export function page<Row extends object>(
  { verb, fields }: Call,
  rows: readonly Row[],
  textField: TextField = verb === 'POST' ? 'searchText' : 'keyword',
): Row[] {
  const found = search(rows, fields[textField])
  const [start, size] = [Number(fields.start ?? 0), Number(fields.size ?? 0)]
  const isPaged = size > 0 && String(fields.paged) !== 'false'
  return isPaged ? found.slice(start, start + size) : found
}

/**
 * Creates a route that searches and pages through records, and returns them under a key.
 *
 *   list('/accounts/:shop/users/:user/suppliers', 'suppliers', suppliers)
 */
export function list(
  path: string,
  key: string,
  rows: object[] | ((call: Call) => object[]),
  { textField, ...rest }: Pick<Route, 'm' | 'verb' | 'server'> & { textField?: TextField } = {},
): Route {
  return {
    path,
    ...rest,
    answer: (call) => ({ [key]: page(call, typeof rows === 'function' ? rows(call) : rows, textField) }),
  }
}
