import { billFamilies } from '@/core/pure/billFamilies'
import { store } from '@/core/state/store'
import { orderFilterEndDate, orderFilterStartDate } from '@/core/state/listDates'
import type { ReadFlags } from '@/bill-common/family'
import { defineJ4Family } from '@/bill-common/j4/j4Family'
import type { LineChanges } from '@/bill-common/lines'
import type { FoundBill, ListedRange } from '@/bill-common/findMade'
import { $qyHttp, shopUrl } from '@/server'
import { asGoods, daysOf, withoutGoods, type Line, type Header, type SentDish } from './record'

type Content = Partial<LineChanges<Line>>

/** Removes the fields that only the app uses from the sent days. */
function sentContent<Sent extends object & Content>(content: Sent): Sent {
  const { detailAdd, detailMdf, detailDel } = content
  const changes = Object.entries({ detailAdd, detailMdf, detailDel }).flatMap(([name, days]) =>
    days === undefined ? [] : [[name, days?.map(withoutGoods) ?? null]],
  )
  return { ...content, accountDTO: { id: store.loginer.loginerId }, ...Object.fromEntries(changes) }
}

const usual = defineJ4Family<Header, Line, 'foodReckonBill'>({
  ...billFamilies.foodReckonBill,
  user: 'query',
  userOf: { read: 'none', editAndCheck: 'path' },
  lineKey: ({ foodUnitId, reckonDate }) => `${foodUnitId}/${reckonDate}`,
  figures: { amounts: ['foodCount'] },
  sentContent,
})

type Saved = Awaited<ReturnType<typeof usual.requests.save>>

/** Saves the forecast whose id is in the content. Without an id, the server would create another one. */
const post = (content: object, query?: object) =>
  $qyHttp.requestPost<Saved>({
    url: shopUrl('/foodReckonBill'),
    data: sentContent(content),
    query: { ...query },
  })

const billUrl = (id: string) => shopUrl(`/foodReckonBill/${encodeURIComponent(id)}`)

/**
 * Sends the changes twice, as the server wants: first in a save that only checks them, then in the audit. Reading the
 * bill in between would drop them.
 */
const audit = (id: string, content?: object) =>
  post({ ...content }, { tocheck: 1 }).then(() =>
    $qyHttp.requestPut<Saved>({
      url: `${billUrl(id)}/users/${store.loginer.loginerId}`,
      query: { m: 'editAndCheck', tocheck: 1 },
      data: sentContent({ ...content }),
    }),
  )

export const foodReckonBill = {
  ...usual,
  // This list can only be searched by creation date, whose end is misspelt on the server.
  findListed: ({ start, size }: ListedRange) =>
    usual.requests.list<FoundBill>({
      ...{ start, size, length: size, paged: true },
      ...{ createDateStart: orderFilterStartDate(), createateEnd: orderFilterEndDate() },
    }),
  read: (id: string, flags?: ReadFlags) =>
    usual.requests.read(id, flags).then((bill) => {
      const dishes = (bill as { details?: SentDish[] | null }).details ?? []
      return { ...bill, details: dishes.flatMap(daysOf).map(asGoods) }
    }),
  requests: {
    ...usual.requests,
    create: (content: object) => usual.requests.create(sentContent(content)),
    save: (_id: string, content?: object) => post({ ...content }),
    audit,
    makeOrder: usual.requests.operation('generateOrderBill'),
  },
}
