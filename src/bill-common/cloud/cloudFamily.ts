import { setDate } from '@/core/pure/dates'
import type { PermissionMap } from '@/core/pure/permissions'
import { $qyApi, type ApiName } from '@/server'
import type { Request } from '../actions'
import { defineFamily, type AnyFamily, type Family, type FamilyDefinition, type SentBill } from '../family'
import type { BillLine } from '../lines'
import type { ListedBill } from '../makeBill'
import { isAt, isBeingWeighed, type CloudHeader } from './cloudBill'

/** The namespaces of operations that name what they do with a bill alike. */
type CloudOperations = ApiName extends infer Name
  ? Name extends `${infer N}.getBillOtherAuth`
    ? N
    : never
  : never

type OrderName =
  | 'saveOrder'
  | 'submitOrder'
  | 'returnOrder'
  | 'checkOrder'
  | 'uncheckOrder'
  | 'checkAgain'
  | 'unReCheck'
  | 'copyOrder'
  | 'deleteOrder'

/** Some kinds of bills can't be copied or checked again: a family has no button for what its server lacks. */
function requestsOf(operations: CloudOperations) {
  const named = (name: OrderName) => `${operations}.${name}` as `centerInside4cld.${OrderName}`
  const order =
    (name: OrderName): Request =>
    (id) =>
      $qyApi(named(name), id)
  const withContent =
    (name: OrderName): Request =>
    (id, data) =>
      $qyApi(named(name), id)({ data })

  return {
    /** The user's rights on one bill, in the place of those on its type; those on a new one ("0") add to them. */
    rights: (id: string) =>
      $qyApi<{ functionMapData?: PermissionMap[] }>(`${operations}.getBillOtherAuth`, id).then(
        ({ functionMapData }) => functionMapData?.[0] ?? {},
      ),
    create: (data: object) => $qyApi(`${operations}.createOrder`)({ data }),
    save: withContent('saveOrder'),
    submit: order('submitOrder'),
    giveBack: order('returnOrder'),
    check: withContent('checkOrder'),
    uncheck: withContent('uncheckOrder'),
    recheck: withContent('checkAgain'),
    unRecheck: withContent('unReCheck'),
    copy: withContent('copyOrder'),
    remove: withContent('deleteOrder'),
  }
}

export interface CloudFamily<Header extends CloudHeader, Line extends BillLine> extends Family<Header, Line> {
  operations: CloudOperations
  requests: ReturnType<typeof requestsOf>
  /** Lines can still be looked at closely, and memos written, while the goods are being weighed. */
  isOpenToUser(header: Header): boolean
}

/** Any of them, for what needs only their names. */
export type AnyCloudFamily = AnyFamily & Pick<CloudFamily<CloudHeader, BillLine>, 'operations'>

type Definition<Header extends CloudHeader, Line extends BillLine> = Omit<
  FamilyDefinition<Header, Line>,
  'read' | 'isEditable'
> & { operations: CloudOperations }

/** A family of the cloud server, whose bills are read and locked like all others there. */
export function defineCloudFamily<Header extends CloudHeader, Line extends BillLine>(
  definition: Definition<Header, Line>,
): CloudFamily<Header, Line> {
  const { operations } = definition
  const isOpenToUser = (header: Header): boolean =>
    !header.id || (!isAt('unCheck', 'checked')(header) && family.can('save'))

  const family: Family<Header, Line> = defineFamily({
    ...definition,
    read: (id, signal) =>
      $qyApi<{ storeBills: SentBill<Header, Line>[] }>(
        `${operations}.getOrderDetails`,
        id,
      )({ signal }).then(({ storeBills }) => storeBills[0]),
    isEditable: (header) => isOpenToUser(header) && !isBeingWeighed(header),
    findListed(date) {
      const day = setDate(date)
      const data = { start: 0, size: 50, paged: true, businessDateStart: day, businessDateEnd: day }
      return $qyApi<{ storeBills?: ListedBill[] }>(`${operations}.getOrderListData`)({ data }).then(
        ({ storeBills }) => storeBills ?? [],
      )
    },
  })
  return { ...family, operations, requests: requestsOf(operations), isOpenToUser }
}
