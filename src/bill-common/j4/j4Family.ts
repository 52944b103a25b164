import { setDateTime } from '@/core/pure/dates'
import type { BillFunction, BillType } from '@/core/pure/permissionTables'
import { store } from '@/core/state/store'
import { $qyHttp, shopUrl } from '@/server'
import { refusalOf } from '@/core/pure/envelope'
import {
  billIn,
  defineFamily,
  type Family,
  type FamilyDefinition,
  type ReadFlags,
  type SentBill,
} from '../family'
import type { FindListed, FoundBill } from '../findMade'
import type { BillLine } from '../lines'
import type { BillPayload } from '../payload'
import type { Approval } from './approval'
import { isAtStage, isOpen, type J4Header } from './j4Header'
import { isWeighed } from './lines/weighedLocks'

/**
 * Where a request names the user: in the path behind the bill ("path") or before it ("first"), in the query,
 * in the path behind the bill and in the query ("both"), or nowhere.
 */
export type UserPlace = 'path' | 'first' | 'query' | 'both' | 'none'

type Content<Header, Line> = BillPayload<Header, Line>

export interface J4Definition<Header extends J4Header, Line extends BillLine> extends Omit<
  FamilyDefinition<Header, Line>,
  'read'
> {
  /** The path segment of all requests, behind the organisation's. */
  resource: string
  /** The key that holds the bills in answers; "storeBills" by default. */
  answerKey?: string
  /** The place of the user in requests about one bill. */
  user: UserPlace
  /** Exceptions from `user`: by "read", "delete" or an operation's `m`. For "read" the default is "path". */
  userOf?: Partial<Record<string, UserPlace>>
  /** Operations, by their `m`, that are sent by POST instead of PUT. */
  posted?: readonly string[]
  /** Operations, by their `m`, whose failures the screens show themselves. */
  untold?: readonly string[]
  /** Reads a bill without naming the user when the request with the user has failed. */
  readsTwice?: boolean
  /** Rewrites the content that is sent, where the server wants other lists of changed lines. */
  sentContent?(content: Content<Header, Line>): object
  approval?: Approval
}

function requestsOf<Header extends J4Header, Line extends BillLine>({
  resource,
  answerKey = 'storeBills',
  user,
  userOf = {},
  posted = [],
  untold = [],
  readsTwice,
  sentContent = (content) => content,
  approval,
}: J4Definition<Header, Line>) {
  type Answer = Partial<Record<string, SentBill<Header, Line>[]>>
  const loginer = () => store.loginer.loginerId
  const urlOf = (path = '') => shopUrl(`/${resource}${path}`)
  const userPath = () => `/users/${loginer()}`

  const telling = (m: string) => (untold.includes(m) ? { autoErrorMsg: false } : {})

  /** Returns address and query of a request about one bill. */
  function about(id: string, place: UserPlace = user) {
    const bill = `/${encodeURIComponent(id)}`
    const paths = { path: bill + userPath(), both: bill + userPath(), first: userPath() + bill }
    return {
      url: urlOf(place in paths ? paths[place as keyof typeof paths] : bill),
      query: place === 'query' || place === 'both' ? { userId: loginer() } : {},
    }
  }

  const sent = (content?: object) => content && sentContent(content as Content<Header, Line>)

  /** Returns the request for an operation on a bill. `m` is its name on the server. */
  const operation =
    (m: string, withContent = true) =>
    (id: string, content?: object) => {
      const { url, query } = about(id, userOf[m])
      const data = withContent ? sent(content) : undefined
      const request = { url, data, query: { ...query, m }, ...telling(m) }
      type Told = Answer & { message?: string }
      return posted.includes(m) ? $qyHttp.requestPost<Told>(request) : $qyHttp.requestPut<Told>(request)
    }

  /** Returns the request for a step of the approval, which all families send in the same way. */
  const approve = (m: string) => (id: string, reason?: object) =>
    $qyHttp.requestPut<{ message?: string }>({
      url: about(id, 'path').url,
      query: { m: m + (approval?.ending ?? '') },
      data: reason,
    })

  const readAt = (place: UserPlace, id: string, flags?: ReadFlags) =>
    $qyHttp
      .requestGet<Answer>({ url: about(id, place).url, ...flags })
      .then((answer) => billIn(answer[answerKey], flags))

  return {
    operation,
    read(id: string, flags?: ReadFlags) {
      const place = userOf.read ?? 'path'
      if (!readsTwice) return readAt(place, id, flags)
      return readAt(place, id, { ...flags, autoErrorMsg: false }).catch((failure: unknown) => {
        refusalOf(failure)
        return readAt('none', id, flags)
      })
    },
    list: <Listed>(data: object) =>
      $qyHttp
        .requestPost<Partial<Record<string, Listed[]>>>({ url: urlOf(userPath()), data, reads: true })
        .then((answer) => answer[answerKey] ?? []),
    /** Runs an operation on several bills. */
    batch: (m: string, data: unknown, query: object = {}) =>
      $qyHttp.requestPut<{ message?: string }>({
        url: urlOf(userPath()),
        query: { ...query, m },
        data,
        ...telling(m),
      }),
    /** Creates a bill, and returns it under "storeBills", whatever the family's answer key is. */
    create: (data: object) =>
      $qyHttp
        .requestPost<Answer>({ url: urlOf(), data })
        .then((answer) => ({ storeBills: answer[answerKey] ?? [] })),
    remove: (id: string, content?: object) =>
      $qyHttp.requestDel({ ...about(id, userOf.delete), data: sent(content) }),
    save: operation('modify'),
    audit: operation('editAndCheck'),
    unaudit: operation('unCheck'),
    recheck: operation('reCheck'),
    unRecheck: operation('unReCheck'),
    weigh: operation('weighBill'),
    unweigh: operation('unWeighBill', false),
    endWeighing: operation('endWeighBill', false),
    copy: (id: string, content?: object) =>
      operation('copy')(id, content).then((answer) => answer[answerKey]?.[0]?.id),
    submit: (id: string) => approve('submitStoreBill')(id),
    withdraw: (id: string) => approve('unSubmitStoreBill')(id),
    agree: (id: string) => approve('agreedBill')(id),
    refuse: approve('refuseBill'),
  }
}

export interface J4Family<
  Header extends J4Header,
  Line extends BillLine,
  Type extends BillType = BillType,
> extends Family<Header, Line, Type> {
  requests: ReturnType<typeof requestsOf<Header, Line>>
  approval?: Approval
}

/** Types of bills that can be submitted must describe their approval: without it, its buttons would never show. */
type NeedsApproval<Type extends BillType> =
  'submitStoreBill' extends BillFunction<Type> ? { approval: Approval } : object

/** Defines a family of the on-premises server, with its requests. */
export function defineJ4Family<Header extends J4Header, Line extends BillLine, Type extends BillType>(
  definition: J4Definition<Header, Line> & { rights: Type } & NeedsApproval<Type>,
): J4Family<Header, Line, Type> {
  const requests = requestsOf(definition)
  const { approval } = definition
  const findListed: FindListed = ({ from, to, ...paging }) =>
    requests.list<FoundBill>({
      ...paging,
      paged: true,
      businessDateStart: setDateTime(from, '时分'),
      businessDateEnd: setDateTime(to, '时分'),
    })
  const family = defineFamily<Header, Line>({
    findListed,
    lineKeyName: 'goodsUUid',
    fixesFigures: (line: BillLine & { isWeightSign?: boolean }) => isWeighed(line),
    // Families without an approval ignore the stage that the server sends.
    isStorable: (header) => isOpen(header) && (!approval || isAtStage(header, '-3', '-1', '0')),
    ...definition,
    read: requests.read,
  })
  return { ...family, requests, approval }
}
