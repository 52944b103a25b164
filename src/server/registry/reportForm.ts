import { endWithoutResult } from '@/core/pure/never'
import { store } from '@/core/state/store'
import { $qyBaseApi, $qyGetBaseUrl } from '../address'
import { $qyHttp, type ApiAnswer, type RequestOptions } from '../http'
import type { Fields } from './request'

type Id = string | number
type Send = (options: RequestOptions) => Promise<ApiAnswer>

function urlOf(path: string, ...ids: Id[]): string {
  const { loginerShopId, loginerId } = store.loginer
  const segments = [path, ...ids.map(encodeURIComponent)].join('/')
  return `${$qyBaseApi.url}/accounts/${loginerShopId}/users/${loginerId}/${segments}`
}

/** One field of the answer; a failure has been shown already and ends the call without result. */
async function ask<Answer>(send: Send, url: string, data: Fields, answerKey: string) {
  const answer = await send({ url, data }).catch(() => endWithoutResult())
  return answer[answerKey] as Answer | undefined
}

/** Answers with one list. Fixed parameters win over the caller's. */
const list =
  (path: string, answerKey: string, fixed: Fields = {}) =>
  <Answer = Fields[]>(parameters: Fields = {}) =>
    ask<Answer>($qyHttp.requestGet, urlOf(path), { ...parameters, ...fixed }, answerKey)

const goodsPictures = list('goods', 'goodsImage', { m: 'getGoodsImagesList' })

/**
 * What the reports read: plans, rows, and the values of their filters. Unlike the other namespaces
 * these operations send as soon as they are called, and answer with the list itself.
 */
export const reportForm = {
  getPlanDetail: list('report/scheme', 'reportSchemeRowData'),
  getReportData: <Answer = Fields[]>(body: Fields, reportId: string, answerKey: string) =>
    ask<Answer>($qyHttp.requestReport, urlOf('report', reportId), body, answerKey),

  get4CldPlanList: <Answer = Fields[]>(reportId: string) =>
    ask<Answer>($qyHttp.requestGet, urlOf('schemes/report', reportId), {}, 'baseDataVO'),
  get4CldPlanDetail: <Answer = Fields[]>(planId: Id, reportId: string) =>
    ask<Answer>(
      $qyHttp.requestGet,
      `${urlOf('scheme', planId)}/report/${encodeURIComponent(reportId)}`,
      {},
      'reportSchemeRowData',
    ),
  get4CldReportData: <Answer = Fields[]>(body: Fields, reportId: string) =>
    ask<Answer>($qyHttp.requestReport, urlOf('report', reportId), body, 'mbStoreReportData'),
  getCommonFilter: <Answer = Fields[]>(filterKind: string, parameters: Fields = {}) =>
    ask<Answer>($qyHttp.requestGet, urlOf('common', filterKind), parameters, 'baseDataVO'),

  getShopArea: list('shoparea/report', 'shopareaData'),
  getShop: list('shops', 'shops', { m: 'getShopListByHouseAndShopArea' }),
  getAuthShop: list('report/dp090', 'shops', { orgFlag: 0 }),
  getAuthCenter: list('report/dp090', 'shops', { orgFlag: 1 }),
  getRdcs: list('rdcs', 'shops'),
  getSupplier: <Answer = Fields[]>(body: Fields = {}) =>
    ask<Answer>($qyHttp.requestPost, urlOf('suppliers'), body, 'suppliers'),
  getStoreType: list('houseType/report', 'houseType'),
  getStore: list('houses/report', 'shops'),
  getUsingStore: list('houses/report/dp090', 'shops'),
  getItemClass: list('goodTypes/report', 'goodsTypes'),
  getItem: list('goods/report', 'goods'),
  getItemType: list('goodsStyle/report', 'goodsStyle'),
  getStoreBillType: list('businessTypes', 'businessTypes', { m: 'list4ShopOrderBill' }),
  getGoodsStoreWay: list('goodsStore/report', 'goodsStore'),

  /** The addresses of an item's pictures. */
  async getGoodsImagesList(goodsId: Id): Promise<string[]> {
    const pictures = await goodsPictures<{ imagUrl: string }[]>({ goodsId })
    return (pictures ?? []).map(({ imagUrl }) =>
      imagUrl.startsWith('http') ? imagUrl : `http://${$qyGetBaseUrl()}/fileUpload/img_goods/${imagUrl}`,
    )
  },
}
