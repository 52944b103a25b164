import { setDate } from '@/core/pure/dates'
import type { BillType } from '@/core/pure/permissionTables'
import type { PermissionMap } from '@/core/pure/permissions'
import { callApi, type ApiName } from '@/server'
import type { Request } from '../actions'
import {
  billIn,
  defineFamily,
  type AnyFamily,
  type Family,
  type FamilyDefinition,
  type SentBill,
} from '../family'
import type { FoundBill } from '../findMade'
import type { BillLine } from '../lines'
import { percentOf, rateFrom } from '../taxes'
import { isBeingWeighed, isUnsubmitted, type CloudHeader } from './cloudBill'

/** The namespaces whose operations on a bill share their names. */
type CloudOperations = ApiName extends infer Name
  ? Name extends `${infer N}4cld.getOrderDetails`
    ? `${N}4cld`
    : never
  : never

type OperationName =
  | 'saveOrder'
  | 'submitOrder'
  | 'returnOrder'
  | 'checkOrder'
  | 'uncheckOrder'
  | 'checkAgain'
  | 'unReCheck'
  | 'copyOrder'
  | 'deleteOrder'

/** Some kinds of bills lack operations, such as copying. Their families have no buttons for them. */
function requestsOf(operations: CloudOperations) {
  const named = <Name extends string>(name: Name) =>
    `${operations}.${name}` as Extract<ApiName, `${CloudOperations}.${Name}`>
  const withoutContent =
    (name: OperationName): Request =>
    (id) =>
      callApi(named(name), id)
  const withContent =
    (name: OperationName): Request =>
    (id, data) =>
      callApi(named(name), id, { data })

  return {
    /** Reads the user's rights on one bill; "0" stands for a new one. */
    rights: (id: string) =>
      callApi<{ functionMapData?: PermissionMap[] }>(named('getBillOtherAuth'), id).then(
        ({ functionMapData }) => functionMapData?.[0] ?? {},
      ),
    create: (data: object) => callApi(named('createOrder'), { data }),
    save: withContent('saveOrder'),
    submit: withoutContent('submitOrder'),
    giveBack: withoutContent('returnOrder'),
    audit: withContent('checkOrder'),
    unaudit: withContent('uncheckOrder'),
    recheck: withContent('checkAgain'),
    unRecheck: withContent('unReCheck'),
    copy: withContent('copyOrder'),
    remove: withContent('deleteOrder'),
  }
}

interface CloudRules<Header> {
  /**
   * How the user's rights on a stored bill change those on its type: they replace them, or are added to them.
   * "none": the server has no rights for single bills.
   */
  billRights?: 'replace' | 'add' | 'none'
  /** Rights on a new bill replace those on its type, too; otherwise they are added to them. */
  replacesNewRights?: boolean
  /** Only shows the state of weighing: it locks nothing and hides no buttons. */
  ignoresWeighing?: boolean
  /** Whether header and lines are locked for now, while line editor and line search stay open. */
  isHeld?(header: Header): boolean
}

export interface CloudFamily<
  Header extends CloudHeader,
  Line extends BillLine,
  Type extends BillType = BillType,
>
  extends Family<Header, Line, Type>, CloudRules<Header> {
  operations: CloudOperations
  requests: ReturnType<typeof requestsOf>
  /** Whether the goods are being weighed, which closes the bill and hides all buttons. */
  isBeingWeighed(header: CloudHeader): boolean
}

/** Any cloud family, for code that only needs its names. */
export type AnyCloudFamily = AnyFamily & Pick<CloudFamily<CloudHeader, BillLine>, 'operations'>

interface Definition<Header extends CloudHeader, Line extends BillLine, Type extends BillType>
  extends Omit<FamilyDefinition<Header, Line>, 'read'>, CloudRules<Header> {
  rights: Type
  operations: CloudOperations
  /** Requests that differ from those of other cloud bills. */
  requests?: Partial<ReturnType<typeof requestsOf>>
}

function convertRate(line: BillLine & { tax?: unknown }, convert: (rate: unknown) => number): void {
  if (line.tax != null) line.tax = convert(line.tax)
}

/** Defines a family of the cloud server, with the requests and locks that its bills share. */
export function defineCloudFamily<Header extends CloudHeader, Line extends BillLine, Type extends BillType>(
  definition: Definition<Header, Line, Type>,
): CloudFamily<Header, Line, Type> {
  const { operations, ignoresWeighing, isHeld } = definition
  const isHeldByScale = (header: CloudHeader) => !ignoresWeighing && isBeingWeighed(header)

  const family: Family<Header, Line> = defineFamily({
    isStorable: (header) => isUnsubmitted(header) && !isHeldByScale(header),
    isEditable: (header, part) => part === 'editor' || !isHeld?.(header),
    ...definition,
    prepareLine(line, header) {
      convertRate(line, rateFrom)
      definition.prepareLine?.(line, header)
    },
    completeLines(lines, header) {
      definition.completeLines?.(lines, header)
      for (const line of lines) convertRate(line, percentOf)
    },
    read: (id, flags) =>
      callApi<{ storeBills?: SentBill<Header, Line>[] }>(`${operations}.getOrderDetails`, id, {
        ...flags,
      }).then(({ storeBills }) => billIn(storeBills, flags)),
    findListed({ from, to, ...paging }) {
      const data = { ...paging, paged: true, businessDateStart: setDate(from), businessDateEnd: setDate(to) }
      return callApi<{ storeBills?: FoundBill[] }>(`${operations}.getOrderListData`, { data }).then(
        ({ storeBills }) => storeBills ?? [],
      )
    },
  })
  return {
    ...family,
    operations,
    requests: { ...requestsOf(operations), ...definition.requests },
    isBeingWeighed: isHeldByScale,
  }
}
