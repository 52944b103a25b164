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
import type { J4Header } from './j4Header'
import { isWeighed } from './weighedLocks'

/**
 * Where a request names the user: behind the bill in the path, before it ("first"), in the query, both
 * behind the bill and in the query, or nowhere.
 */
export type UserPlace = 'path' | 'first' | 'query' | 'both' | 'none'

type Content<Header, Line> = BillPayload<Header, Line>

export interface J4Definition<Header extends J4Header, Line extends BillLine> extends Omit<
  FamilyDefinition<Header, Line>,
  'read'
> {
  /** The segment behind the organisation in the path of all requests. */
  resource: string
  /** The key under which bills are answered; "storeBills" without it. */
  answerKey?: string
  /** Where the requests about one bill name the user. */
  user: UserPlace
  /** Those that do it elsewhere: "read", "delete", or an order by its `m`. Bills are read by "path". */
  userOf?: Partial<Record<string, UserPlace>>
  /** Orders, by their `m`, that are posted. */
  posted?: readonly string[]
  /** Orders, by their `m`, whose failures the screens show themselves. */
  untold?: readonly string[]
  /** A bill that can't be read for this user is read for anybody. */
  readsTwice?: boolean
  /** What is sent in the place of the usual content, where the server wants other lists of changed lines. */
  contentOf?(content: Content<Header, Line>): object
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
  contentOf = (content) => content,
  approval,
}: J4Definition<Header, Line>) {
  type Answer = Partial<Record<string, SentBill<Header, Line>[]>>
  const loginer = () => store.loginer.loginerId
  const urlOf = (path = '') => shopUrl(`/${resource}${path}`)
  const userPath = () => `/users/${loginer()}`

  const telling = (m: string) => (untold.includes(m) ? { autoErrorMsg: false } : {})

  /** Address and query of a request about one bill. */
  function about(id: string, place: UserPlace = user) {
    const bill = `/${encodeURIComponent(id)}`
    const paths = { path: bill + userPath(), both: bill + userPath(), first: userPath() + bill }
    return {
      url: urlOf(place in paths ? paths[place as keyof typeof paths] : bill),
      query: place === 'query' || place === 'both' ? { userId: loginer() } : {},
    }
  }

  const sent = (content?: object) => content && contentOf(content as Content<Header, Line>)

  /** An order about a bill, by its `m`. Steps give it the content; `order('agree', false)` leaves that out. */
  const order =
    (m: string, withContent = true) =>
    (id: string, content?: object) => {
      const { url, query } = about(id, userOf[m])
      const data = withContent ? sent(content) : undefined
      const request = { url, data, query: { ...query, m }, ...telling(m) }
      type Told = Answer & { message?: string }
      return posted.includes(m) ? $qyHttp.requestPost<Told>(request) : $qyHttp.requestPut<Told>(request)
    }

  /** Approvals go the same way in all families. */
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
    order,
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
    /** An order about several bills. */
    batch: (m: string, data: unknown, query: object = {}) =>
      $qyHttp.requestPut<{ message?: string }>({
        url: urlOf(userPath()),
        query: { ...query, m },
        data,
        ...telling(m),
      }),
    /** Answers under the usual key, whatever the family's own is. */
    create: (data: object) =>
      $qyHttp
        .requestPost<Answer>({ url: urlOf(), data })
        .then((answer) => ({ storeBills: answer[answerKey] ?? [] })),
    remove: (id: string, content?: object) =>
      $qyHttp.requestDel({ ...about(id, userOf.delete), data: sent(content) }),
    save: order('modify'),
    audit: order('editAndCheck'),
    unaudit: order('unCheck'),
    recheck: order('reCheck'),
    unRecheck: order('unReCheck'),
    weigh: order('weighBill'),
    unweigh: order('unWeighBill', false),
    endWeighing: order('endWeighBill', false),
    copy: (id: string, content?: object) =>
      order('copy')(id, content).then((answer) => answer[answerKey]?.[0]?.id),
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

/** Buttons of an approval that the family doesn't describe would never show. */
type NeedsApproval<Type extends BillType> =
  'submitStoreBill' extends BillFunction<Type> ? { approval: Approval } : object

/** A family of the on-premises server. Its requests follow from where they name the user. */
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
    ...definition,
    read: requests.read,
  })
  return { ...family, requests, approval }
}
