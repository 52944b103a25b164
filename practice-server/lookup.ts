import { isFields, type Call, type Route } from './route'
import type { Fields } from './types'

const searched = ['name', 'code', 'pinYin', 'barCode', 'sysbillCode']

/** The fields under which the callers of lookups send what the user typed. */
const keywordOf = ({ fields }: Call) =>
  String(fields.keyword || fields.keyWord || fields.searchText || '')
    .trim()
    .toUpperCase()

function matches(record: object, keyword: string): boolean {
  const own = record as Fields
  const fields: Fields = isFields(own.goodsDTO) ? own.goodsDTO : own
  return searched.some((name) =>
    String(fields[name] ?? '')
      .toUpperCase()
      .includes(keyword),
  )
}

/** The page that the caller asks for, of the records that hold the typed text. A size of -1 means all. */
export function page<Row extends object>(call: Call, rows: Row[]): Row[] {
  const keyword = keywordOf(call)
  const found = keyword === '' ? rows : rows.filter((row) => matches(row, keyword))
  const start = Number(call.fields.start) || 0
  const size = Number(call.fields.size)
  return size > 0 ? found.slice(start, start + size) : found.slice(start)
}

/**
 * A lookup: pages through records and answers them under a key.
 *
 *   list('/accounts/:shop/users/:user/suppliers', 'suppliers', suppliers)
 */
export function list(
  path: string,
  key: string,
  rows: object[] | ((call: Call) => object[]),
  rest: Pick<Route, 'm' | 'verb' | 'server'> = {},
): Route {
  return {
    path,
    ...rest,
    answer: (call) => ({ [key]: page(call, typeof rows === 'function' ? rows(call) : rows) }),
  }
}
