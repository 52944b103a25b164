import { store } from '@/core/state/store'
import { $qyHttp, shopUrl, type RequestFlags } from '@/server'

/** Finds what waits to be dispatched. `key` holds it in the answer. */
export const findWaiting = <Row>(
  resource: 'shoporders' | 'stockApplies',
  m: string,
  key: string,
  data: object,
  flags?: RequestFlags,
): Promise<Row[]> =>
  $qyHttp
    .requestPost<Partial<Record<string, Row[]>>>({
      url: shopUrl(`/${resource}/users/${store.loginer.loginerId}`),
      query: { m },
      data,
      reads: true,
      ...flags,
    })
    .then((answer) => answer[key] ?? [])
