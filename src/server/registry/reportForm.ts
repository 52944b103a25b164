/*
 * Builds the requests of the report screens and says which field of each response holds the
 * result. The private rows supply path and fixed parameters; `ask` then merges in the caller's
 * fields and attaches `read`, which picks the field once the response is there. Report rows go
 * through `askReport`, which also changes the sending function.
 */
import { $qyGetBaseUrl } from '../address'
import type { ApiAnswer } from '../http'
import type { Fields, RequestRecord } from './request'
import { get, post, search } from './rows'

const userOf = '/accounts/{shopId}/users/{userId}'
/**
 * Has no fixed body, so the caller's fields reach the server unchanged.
 */
const reportData = post(`${userOf}/report/{reportId}`)
const suppliers = search(`${userOf}/suppliers`)
const cloudPlans = get(`${userOf}/schemes/report/{reportId}`)
const cloudPlan = get(`${userOf}/scheme/{planId}/report/{reportId}`)
/**
 * The kind of filter is a segment of the path, not a parameter.
 */
const cloudFilter = get(`${userOf}/common/{filterKind}`)

/** Sends the caller's fields, overridden by the fixed ones, and returns one field of the response. */
const ask = (request: RequestRecord, answerKey: string, given?: Fields): RequestRecord => ({
  ...request,
  data: { ...given, ...(request.data as Fields) },
  // Gives undefined if the response has no such field.
  read: (answer: ApiAnswer) => answer[answerKey],
})

/** Uses the long time-out: a report can take half an hour. */
const askReport = (body: Fields, reportId: string, answerKey: string): RequestRecord => ({
  ...ask(reportData(reportId), answerKey, body),
  type: 'requestReport',
})

/**
 * The row is made once, but `request()` runs at each call, so a new sign-in is reflected in the
 * path. The fixed fields win: `getShop({ m: 'mine', start: 0 })` keeps its own `m` and adds
 * `start`.
 */
function list(path: string, answerKey: string, fixed?: Fields) {
  const request = get(`${userOf}/${path}`, fixed)
  return (parameters?: Fields) => ask(request(), answerKey, parameters)
}

const goodsPictures = get(`${userOf}/goods`, { m: 'getGoodsImagesList' })

/**
 * An `imagUrl` that starts with `http` is taken as complete; `a.jpg` gets the current host and the
 * picture folder in front.
 */
const pictureAddress = ({ imagUrl }: { imagUrl: string }) =>
  imagUrl.startsWith('http') ? imagUrl : `http://${$qyGetBaseUrl()}/fileUpload/img_goods/${imagUrl}`

/** The requests of the report screens: plans, rows, and filter values. Each returns the list itself. */
export const reportForm = {
  getPlanDetail: list('report/scheme', 'reportSchemeRowData'),
  getReportData: askReport,

  get4CldPlanList: (reportId: string) => ask(cloudPlans(reportId), 'baseDataVO'),
  // The arguments follow the order of the path: plan first, then report.
  get4CldPlanDetail: (planId: string | number, reportId: string) =>
    ask(cloudPlan(planId, reportId), 'reportSchemeRowData'),
  // Cloud reports always answer in the same field, so callers don't name it as they do for
  // `getReportData`.
  get4CldReportData: (body: Fields, reportId: string) => askReport(body, reportId, 'mbStoreReportData'),
  getCommonFilter: (filterKind: string, parameters?: Fields) =>
    ask(cloudFilter(filterKind), 'baseDataVO', parameters),

  getShopArea: list('shoparea/report', 'shopareaData'),
  getShop: list('shops', 'shops', { m: 'getShopListByHouseAndShopArea' }),
  getAuthShop: list('report/dp090', 'shops', { orgFlag: 0 }),
  getAuthCenter: list('report/dp090', 'shops', { orgFlag: 1 }),
  getRdcs: list('rdcs', 'shops'),
  // This is a POST, so the fields travel in the body; those of the `list` entries go in the query
  // string.
  getSupplier: (body?: Fields) => ask(suppliers(), 'suppliers', body),
  getStoreType: list('houseType/report', 'houseType'),
  getStore: list('houses/report', 'shops'),
  getUsingStore: list('houses/report/dp090', 'shops'),
  getItemClass: list('goodTypes/report', 'goodsTypes'),
  getItem: list('goods/report', 'goods'),
  getItemType: list('goodsStyle/report', 'goodsStyle'),
  getStoreBillType: list('businessTypes', 'businessTypes', { m: 'list4ShopOrderBill' }),
  getGoodsStoreWay: list('goodsStore/report', 'goodsStore'),

  /** Returns the addresses of an item's pictures. */
  getGoodsImagesList: (goodsId: string | number): RequestRecord => {
    const request = goodsPictures()
    return {
      ...request,
      data: { ...(request.data as Fields), goodsId },
      // A response without `goodsImage` gives an empty list, so callers can loop over the result
      // directly.
      read: ({ goodsImage }) => ((goodsImage ?? []) as { imagUrl: string }[]).map(pictureAddress),
    }
  },
}
