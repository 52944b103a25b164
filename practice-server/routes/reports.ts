import { goods, goodsClasses } from '../data/goods'
import { areas, centre, stores, warehouses } from '../data/organisations'
import { named } from '../data/records'
import { reportColumns } from '../data/reportColumns'
import { allBatches, reportRows } from '../data/reportRows'
import { list } from '../lookup'
import { isFields, Refusal, type Call, type Route } from '../route'
import type { Fields } from '../types'

const user = '/accounts/:account/users/:user'

/** The response field with a report's rows; one report returns the list itself. */
const answerKeys: Record<string, string> = {
  cb070: 'mbCostReportData',
  dp080: 'dp080ReportData',
  mdgl010: 'dp080ReportData',
  mdgl011: 'dp080ReportData',
}

/** Returns a report's columns; for plans whose code ends in "2", only the common ones. */
function columnsOf(report: string, plan = '') {
  const columns = reportColumns[report]
  if (!columns) throw new Refusal('没有该报表')
  return {
    reportSchemeRowData: columns.map(({ common, ...column }) => ({
      ...column,
      selected: common || !plan.endsWith('2'),
    })),
  }
}

/** Finds a plan's report: the plan's code begins with the report's id in hexadecimal digits. */
const reportOfPlan = (plan = '') =>
  Object.keys(reportColumns).find((report) => plan.startsWith(Buffer.from(report).toString('hex'))) ?? 'kc010'

/** Returns the rows, reduced to the requested columns. */
function rowsOf(report: string, { body }: Call): Fields[] {
  const rows = reportRows[report]
  if (!rows) throw new Refusal('没有该报表')
  const asked = isFields(body) ? body : {}
  const codes = String(asked.validcols ?? '').split(',')
  return rows(asked).map((row) => Object.fromEntries(codes.map((code) => [code, row[code]])))
}

function reportData(call: Call) {
  const { report = '' } = call.params
  const rows = rowsOf(report, call)
  return report === 'mdgl012' ? rows : { [answerKeys[report] ?? 'mbStoreReportData']: rows }
}

const bigClasses = goodsClasses.map(({ id, name }) => named(id, name))
const smallClasses = (bigId: unknown) =>
  goodsClasses.filter(({ id }) => !bigId || id === bigId).flatMap(({ smallType }) => smallType)

const goodsOf = (bigId: unknown, smallId: unknown) =>
  goods.filter(({ classId }) =>
    smallId ? classId === smallId : smallClasses(bigId).some(({ id }) => id === classId),
  )

const housesOf = (owner: unknown) => warehouses.filter(({ shopId }) => !owner || shopId === owner)

/** The lists for the filters of cloud reports. */
const cloudFilters: Record<string, (fields: Fields) => object[]> = {
  allhouse: ({ pid }) => housesOf(pid),
  goodstype4big: () => bigClasses,
  goodstype4small: ({ pid }) => smallClasses(pid),
  allgoods: ({ bigClassId, smallClassId }) => goodsOf(bigClassId, smallClassId),
  allfinacetype: () => [named('f1', '原材料'), named('f2', '低值易耗品')],
}

const ownStore = ({ account }: Call) => stores.filter(({ id }) => id === account.shopId)

export const routes: Route[] = [
  {
    path: `${user}/report/scheme`,
    answer: ({ query }) => columnsOf(reportOfPlan(query.schemeId), query.schemeId),
  },
  {
    path: `${user}/report/distributionReport/scheme`,
    answer: ({ query }) => columnsOf('dp090', query.schemeId),
  },
  {
    path: `${user}/report/mdgllist`,
    answer: ({ query }) =>
      query.schemeId === 'mdgl012' ? columnsOf('mdgl012') : columnsOf(reportOfPlan(query.schemeId)),
  },
  {
    path: `${user}/schemes/report/:report`,
    answer: () => ({ baseDataVO: [named('plan1', '全部列'), named('plan2', '常用列')] }),
  },
  {
    path: `${user}/scheme/:plan/report/:report`,
    answer: ({ params }) => columnsOf(params.report ?? '', params.plan),
  },
  { path: `${user}/report/:report`, verb: 'POST', answer: reportData },
  {
    path: `${user}/report/distributionReport/dp090`,
    verb: 'POST',
    answer: (call) => ({ mbDistributionReportData: rowsOf('dp090', call) }),
  },

  list(`${user}/report/dp090`, 'shops', ({ query }) => (query.orgFlag === '1' ? [centre] : stores), {
    verb: 'GET',
  }),
  list(`${user}/shops`, 'shops', ownStore, { m: 'getDefaultShopList' }),
  list(`${user}/shoparea/report`, 'shopareaData', areas),
  list(`${user}/houseType/report`, 'houseType', [named('w1', '原料库'), named('w2', '成品库')]),
  list(`${user}/houses/report`, 'shops', ({ query }) => housesOf(query.shopName)),
  list(`${user}/houses/report/dp090`, 'shops', ({ query }) => housesOf(query.centerId || centre.id)),
  list(`${user}/goodTypes/report`, 'goodsTypes', ({ query }) =>
    query.bigOrSmall === '1' ? bigClasses : smallClasses(query.goodsBigType),
  ),
  list(`${user}/goods/report`, 'goods', ({ query }) => goodsOf(query.goodsBigType, query.goodsSmallType)),
  list(`${user}/goodsStyle/report`, 'goodsStyle', [named('k1', '原料'), named('k2', '成品'), allBatches]),
  list(`${user}/goodsStore/report`, 'goodsStore', [
    named('c1', '常温'),
    named('c2', '冷藏'),
    named('c3', '冷冻'),
  ]),
  list(`${user}/common/:kind`, 'baseDataVO', ({ params, query }) =>
    (cloudFilters[params.kind ?? ''] ?? (() => []))(query),
  ),
  {
    path: `${user}/goods`,
    m: 'getGoodsImagesList',
    answer: ({ query }) => ({
      goodsImage:
        goods.find(({ id }) => id === query.goodsId)?.imageUrls.map((imagUrl) => ({ imagUrl })) ?? [],
    }),
  },
]
