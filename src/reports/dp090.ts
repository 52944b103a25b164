import { callApi, $qyHttp, userUrl } from '@/server'
import {
  firstOf,
  isChosen,
  nothing,
  onlyFirst,
  ownOrganisation,
  unchosen,
  userIsOf,
  type Chosen,
} from './choices'
import type { ReportColumn, ReportRow } from './columns'
import { defineReport } from './definition'
import { bigClass, item, lookup, smallClass } from './filterRows'

const resource = '/report/distributionReport'

export const dp090 = defineReport({
  source: {
    async columns(plan) {
      const answer = await $qyHttp.requestGet<{ reportSchemeRowData?: ReportColumn[] }>({
        url: userUrl(`${resource}/scheme`),
        data: { schemeId: plan?.id },
      })
      return answer.reportSchemeRowData
    },
    async rows(body, { signal }) {
      const answer = await $qyHttp.requestReport<{ mbDistributionReportData?: ReportRow[] }>({
        url: userUrl(`${resource}/dp090`),
        data: body,
        signal,
      })
      return answer.mbDistributionReportData
    },
  },
  frozenChoices: [
    { name: '品项名称', id: 'goodsName' },
    { name: '门店名称', id: 'shopName' },
  ],
  pairs: unchosen('shop', 'center', 'store', 'bigClass', 'smallClass', 'item'),
  refill: (confirmed) => ({
    ...(userIsOf('shop') && { shop: ownOrganisation() }),
    ...(userIsOf('center') && confirmed.center && { center: confirmed.center }),
  }),
  async start(filter) {
    const { shops } = await $qyHttp.requestGet<{ shops?: Chosen[] | null }>({
      url: userUrl('/shops'),
      data: { m: 'getDefaultShopList' },
    })
    const [shop] = shops ?? []
    filter.shop = shop ? { name: shop.name, id: shop.id } : nothing
    filter.center = userIsOf('center')
      ? await firstOf(await callApi('reportForm.getAuthCenter', onlyFirst))
      : nothing
  },
  rows: [
    lookup({
      label: '门店名称',
      pair: 'shop',
      title: '机构名称检索',
      find: (query) => callApi('reportForm.getAuthShop', query),
      mustStay: () => userIsOf('shop'),
    }),
    lookup<'center' | 'store'>({
      label: '配送中心',
      pair: 'center',
      title: '配送中心检索',
      find: (query) => callApi('reportForm.getAuthCenter', query),
      choosingResets: ['store'],
    }),
    lookup<'center' | 'store'>({
      label: '仓库名称',
      pair: 'store',
      title: '仓库检索',
      find: (query, { center }) => callApi('reportForm.getUsingStore', { ...query, centerId: center.id }),
    }),
    bigClass,
    smallClass,
    item,
  ],
  refusal: ({ shop }) => !isChosen(shop) && '请选择门店!',
  body: (filter) => ({
    shopId: filter.shop.id,
    centerId: filter.center.id,
    houseId: filter.store.id,
    goodBigTypeId: filter.bigClass.id,
    goodSmallTypeId: filter.smallClass.id,
    goodsId: filter.item.id,
    agg: {},
  }),
})
