import { setDate } from '@/core/pure/dates'
import { store } from '@/core/state/store'
import { callApi } from '@/server'
import { isChosen, nothing, ownOrganisation, refillOwnShop, unchosen } from './choices'
import { defineReport } from './definition'
import { dateRange, from, goods, lookup, until } from './filterRows'
import { listedColumns, plainSource } from './sources'

const billNames = [
  { name: '总仓', id: 0 },
  { name: '自采', id: 1 },
]

/** Two similar reports: the goods that stores ordered, and those that arrived. */
export const storeOrders = (reportId: string) =>
  defineReport({
    source: { ...plainSource(reportId), columns: (plan) => listedColumns({ schemeId: plan?.id }) },
    hasOnePlan: true,
    frozenChoices: [
      { name: '商品名称', id: 'goodsName' },
      { name: '门店名称', id: 'shopName' },
      { name: '业务日期', id: 'workDate' },
    ],
    pairs: unchosen('shop', 'store', 'item', 'billName'),
    values: () => ({ beginDate: setDate(), endDate: setDate() }),
    refill: refillOwnShop,
    start(filter) {
      const shop = ownOrganisation()
      filter.shop = shop ?? nothing
      return {
        sWorkDate: from(setDate()),
        eWorkDate: until(setDate()),
        shopId: shop?.id,
        agg: { amount: 'sum' },
      }
    },
    rows: [
      dateRange({ heading: '业务日期', begin: 'beginDate', end: 'endDate' }),
      lookup<'shop' | 'store'>({
        label: '门店',
        pair: 'shop',
        title: '门店检索',
        find: (query) =>
          callApi<{ shops?: object[] }>('j4common.getShopByLoginId', { data: query }).then(
            ({ shops }) => shops,
          ),
        choosingResets: ['store'],
        clearingResets: ['store'],
      }),
      lookup<'shop' | 'store'>({
        label: '门店仓库',
        pair: 'store',
        title: '仓库检索',
        find: (query, { shop }) =>
          callApi<{ shops?: object[] }>(
            'j4common.getHousesByUserId',
            String(isChosen(shop) ? shop.id : store.loginer.loginerShopId),
            { data: { ...query, flag: isChosen(shop) ? 0 : 1, selAll: 'on' } },
          ).then(({ shops }) => shops),
      }),
      goods,
      lookup({
        label: '单据名称',
        pair: 'billName',
        title: '单据名称检索',
        find: () => Promise.resolve(billNames),
      }),
    ],
    body: (filter) => ({
      sWorkDate: from(filter.beginDate),
      eWorkDate: until(filter.endDate),
      shopId: filter.shop.id,
      houseId: filter.store.id,
      goodsId: filter.item.id,
      billName: filter.billName.id,
      agg: {},
    }),
  })
