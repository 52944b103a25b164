import {
  commonTypes,
  stateName,
  stateTables,
  type CommonType,
  type CommonTypeName,
  type StateKey,
  type StateTable,
} from './stateTables'

const labels: Partial<Record<string, string>> = stateName

// Templates can name a table that doesn't exist; the screen must still work.
const codesOf = (table: StateTable): Partial<Record<string, string | null>> => stateTables[table] ?? {}

/** Lookups by state code. Each takes the table's name first and returns a function. */
export const $qyStateMiddleware = {
  /** Whether a value, as text, is the code of one of the keys. A key without a code matches nothing. */
  stateIs:
    <Table extends StateTable>(table: Table) =>
    (keys: StateKey<Table> | readonly StateKey<Table>[] = []) =>
    (value: unknown): boolean =>
      [keys].flat().some((key) => codesOf(table)[key as string] === String(value)),

  getStateVal:
    <Table extends StateTable>(table: Table) =>
    (key: StateKey<Table>): string | null | undefined =>
      codesOf(table)[key as string],

  getStateName:
    (table: StateTable) =>
    (code: string | null): string | undefined => {
      const entry = Object.entries(codesOf(table)).find(([, known]) => known === code)
      return entry && labels[entry[0]]
    },

  getStateList: (table: StateTable) =>
    Object.entries(codesOf(table)).map(([key, id]) => ({ id, name: labels[key] })),
}

function getCommonTypeList(type: CommonTypeName): CommonType[] | undefined {
  const list: CommonType[] | undefined = commonTypes[type]
  if (!list) console.warn('qyWarn: 无法找到要查询类型,请检查type值是否传输正确')
  return list
}

const getCommonTypeItemById =
  (type: CommonTypeName) =>
  (id: unknown): Partial<CommonType> =>
    getCommonTypeList(type)?.find((item) => String(item.id) === String(id)) ?? {}

/** Lookups in the small lists of option types. */
export const $qyTypeMiddleware = {
  getCommonTypeList,
  getCommonTypeItemById,

  getCommonTypeItemByRule:
    (type: CommonTypeName) =>
    (...values: unknown[]): Partial<CommonType> =>
      getCommonTypeList(type)?.find((item) => item.rule?.(...values)) ?? {},

  isCommonType:
    (type: CommonTypeName) =>
    (types: string | readonly string[] = []) =>
    (id: unknown): boolean => {
      const found = getCommonTypeItemById(type)(id).type
      return found !== undefined && [types].flat().includes(found)
    },
}
