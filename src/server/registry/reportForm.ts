import { $qyGetBaseUrl } from '../address'
import { apiCall, type ApiCall } from '../apiCall'
import { $qyHttp, type ApiAnswer, type RequestOptions } from '../http'
import type { Fields, RequestRecord } from './request'
import { get, post, search } from './rows'

type Send = (options: RequestOptions) => Promise<ApiAnswer>

/** Sends now, and gives one field of the answer. */
function ask<Answer>(
  send: Send,
  request: RequestRecord,
  answerKey: string,
  given: Fields = {},
  signal?: AbortSignal,
): ApiCall<Answer | undefined> {
  const data = { ...given, ...(request.data as Fields) }
  const answer = send({ url: request.url, data, reads: request.reads, signal }).then(
    (fields) => fields[answerKey] as Answer | undefined,
  )
  // The user has seen a failure, whether or not anybody waits for the answer.
  answer.catch(() => {})
  return apiCall(() => answer)
}

const userOf = '/accounts/{shopId}/users/{userId}'
const reportData = post(`${userOf}/report/{reportId}`)
const suppliers = search(`${userOf}/suppliers`)
const cloudPlans = get(`${userOf}/schemes/report/{reportId}`)
const cloudPlan = get(`${userOf}/scheme/{planId}/report/{reportId}`)
const cloudFilter = get(`${userOf}/common/{filterKind}`)

/** The fixed parameters win over the caller's. */
function list(path: string, answerKey: string, fixed?: Fields) {
  const request = get(`${userOf}/${path}`, fixed)
  return <Answer = Fields[]>(parameters?: Fields) =>
    ask<Answer>($qyHttp.requestGet, request(), answerKey, parameters)
}

const goodsPictures = list('goods', 'goodsImage', { m: 'getGoodsImagesList' })

/**
 * What the reports read: plans, rows, and the values of their filters. Unlike the other namespaces
 * these operations send as soon as they are called, and answer with the list itself.
 */
export const reportForm = {
  getPlanDetail: list('report/scheme', 'reportSchemeRowData'),
  getReportData: <Answer = Fields[]>(
    body: Fields,
    reportId: string,
    answerKey: string,
    signal?: AbortSignal,
  ) => ask<Answer>($qyHttp.requestReport, reportData(reportId), answerKey, body, signal),

  get4CldPlanList: <Answer = Fields[]>(reportId: string) =>
    ask<Answer>($qyHttp.requestGet, cloudPlans(reportId), 'baseDataVO'),
  get4CldPlanDetail: <Answer = Fields[]>(planId: string | number, reportId: string) =>
    ask<Answer>($qyHttp.requestGet, cloudPlan(planId, reportId), 'reportSchemeRowData'),
  get4CldReportData: <Answer = Fields[]>(body: Fields, reportId: string, signal?: AbortSignal) =>
    ask<Answer>($qyHttp.requestReport, reportData(reportId), 'mbStoreReportData', body, signal),
  getCommonFilter: <Answer = Fields[]>(filterKind: string, parameters?: Fields) =>
    ask<Answer>($qyHttp.requestGet, cloudFilter(filterKind), 'baseDataVO', parameters),

  getShopArea: list('shoparea/report', 'shopareaData'),
  getShop: list('shops', 'shops', { m: 'getShopListByHouseAndShopArea' }),
  getAuthShop: list('report/dp090', 'shops', { orgFlag: 0 }),
  getAuthCenter: list('report/dp090', 'shops', { orgFlag: 1 }),
  getRdcs: list('rdcs', 'shops'),
  getSupplier: <Answer = Fields[]>(body?: Fields) =>
    ask<Answer>($qyHttp.requestPost, suppliers(), 'suppliers', body),
  getStoreType: list('houseType/report', 'houseType'),
  getStore: list('houses/report', 'shops'),
  getUsingStore: list('houses/report/dp090', 'shops'),
  getItemClass: list('goodTypes/report', 'goodsTypes'),
  getItem: list('goods/report', 'goods'),
  getItemType: list('goodsStyle/report', 'goodsStyle'),
  getStoreBillType: list('businessTypes', 'businessTypes', { m: 'list4ShopOrderBill' }),
  getGoodsStoreWay: list('goodsStore/report', 'goodsStore'),

  /** The addresses of an item's pictures. */
  async getGoodsImagesList(goodsId: string | number): Promise<string[]> {
    const pictures = await goodsPictures<{ imagUrl: string }[]>({ goodsId })
    return (pictures ?? []).map(({ imagUrl }) =>
      imagUrl.startsWith('http') ? imagUrl : `http://${$qyGetBaseUrl()}/fileUpload/img_goods/${imagUrl}`,
    )
  },
}
